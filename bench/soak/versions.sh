#!/usr/bin/env bash
# bench/soak/versions.sh [PROGRAM]: the bots stop at several points of the story and go on from there with the settings gone
# and each price variant; with the vardenne-debug of an earlier version, also from save games that it made. Needs
# build/release/vardenne-debug. Every story must end with all items repaired and without an error.
set -euo pipefail
cd "$(dirname "$0")/../.."
earlier=${1:-}
now=build/release/vardenne-debug
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT

# play PROGRAM PRESET [SECONDS]: goes on with the story for so much game time, or to its end.
play() {
    "$1" --headless --automation "$2" --seed 7 --data "$folder/player" ${3:+--seconds "$3"} 2>"$folder/log"
}
# settings VARIANT: all that is left of them; below 0.5 some tasks have other prices.
settings() { mkdir -p "$folder/player" && echo "{\"starsVariant\": $1}" >"$folder/player/settings.json"; }

# finish WHAT PRESET: goes on, and checks the end.
finish() {
    local result items
    result=$(play "$now" "$2") || true
    items=$(sed -n 's/^The bots leave this save game: //p' "$folder/log" | tail -n 1 | grep -o '"ssi":[0-9]' | wc -l)
    echo "$1: $items items, $result"
    if [[ $result != *'"finished"'*'"errors":0'* ]] || ((items != 24)); then
        grep -E '^(error|warning)' "$folder/log" | head -n 20
        exit 1
    fi
}

settings 0.7
length=$(play "$now" StoryA | sed -E 's/.*"seconds":([0-9]+).*/\1/')
for part in 2 4 5 7 9; do
    stop=$((length * part / 10))
    for variants in "0.7 0.2" "0.2 0.7"; do
        rm -rf "$folder/player"
        settings "${variants% *}"
        play "$now" StoryA "$stop" >/dev/null
        settings "${variants#* }"
        finish "Prices change from $variants after $stop s" StoryA
    done
done
if [ -n "$earlier" ]; then
    for part in 1 2 3 4 5 6 7 8 9 11; do
        stop=$((length * part / 10))
        rm -rf "$folder/player"
        play "$earlier" StoryB "$stop" >/dev/null
        finish "The earlier version stops after $stop s" StoryB
    done
fi
