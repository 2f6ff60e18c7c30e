#!/usr/bin/env bash
# bench/soak/kills.sh [KILLS]: the bots play the story and are killed by turns at a random moment, between a level's last
# goal and the end of its bonus, and right behind a save, then started again on the same folder until it is finished; story
# after story, until so many kills have happened. Needs build/release/vardenne-debug. No run may log an error, no level may
# have to be won twice, no star may be missing in the end, and each story must leave the very save game of one that was
# played in peace, and as many lives: every star spent, every item chosen, every reward paid once.
set -euo pipefail
cd "$(dirname "$0")/../.."
wanted=${1:-1000}
presets=(StoryA StoryB StoryC)
folder=$(mktemp -d)
trap 'if (($?)); then echo "Its log and save game: $folder"; else rm -rf "$folder"; fi' EXIT

# What the moves left turn into is chance. Without it, all stories earn the same coins.
mkdir -p "$folder/content/Data"
sed -E 's/^(int\tCoinsPer(Bomb|Directional|Colorbomb|SquareMatch)\t)[0-9]+/\10/' assets/Data/tweaks_local.tsv \
    >"$folder/content/Data/tweaks_local.tsv"

game=(build/release/vardenne-debug --headless --content "$folder/content" --data "$folder/player" --automation)
# play PRESET SECONDS: goes on with the story, and is killed after so long; 0 is never.
play() {
    timeout -s KILL "$2" "${game[@]}" "$1" --seed "$RANDOM" 2>>"$folder/log"
}
# playToAWin PRESET: goes on with it too, and is killed a moment after one of the next levels is won.
playToAWin() {
    local seen running
    seen=$(wc -l <"$folder/log")
    "${game[@]}" "$1" --seed "$RANDOM" 2>>"$folder/log" &
    running=$!
    grep -m "$((RANDOM % 3 + 1))" 'Level .* is won' < <(tail -n "+$((seen + 1))" -f --pid "$running" "$folder/log") >"$folder/wins" || true
    sleep "$((RANDOM % 60))e-3"
    kill -KILL "$running" || true
    wait "$running"
}
# playToASave PRESET: and is killed right behind one of its next saves.
clang-16 -shared -fPIC -o "$folder/kill.so" bench/soak/kill.c
playToASave() {
    KILLAFTER=$((RANDOM % 30 + 1)) LD_PRELOAD=$folder/kill.so play "$1" 0
}
begin() { rm -rf "$folder/player" && : >"$folder/log"; }
# Without the settings that it takes along, which are encrypted anew each time.
savegame() { sed -n 's/^The bots leave this save game: //p' "$folder/log" | tail -n 1 | sed 's/,"settings":{[^}]*}//'; }

declare -A expected
for preset in "${presets[@]}"; do
    begin
    echo "$preset in peace: $(play "$preset" 0)"
    expected[$preset]=$(savegame)
done
# A run lives for up to an eighth of what a whole story takes on this machine.
longestLife=$((SECONDS * 1000 / ${#presets[@]} / 8))

kills=0
for ((story = 1; kills < wanted; story++)); do
    preset=${presets[story % ${#presets[@]}]}
    begin
    while :; do
        status=0
        case $((kills % 3)) in
        0) result=$(play "$preset" "$((RANDOM % longestLife + 1))e-3") || status=$? ;;
        1) result=$(playToAWin "$preset") || status=$? ;;
        2) result=$(playToASave "$preset") || status=$? ;;
        esac
        ((status == 137)) || break
        kills=$((kills + 1))
    done 2>/dev/null
    echo "Story $story, $kills kills so far: $result"
    if ((status != 0)) || [[ $result != *'"finished"'*'"level":31,"stars":0,"lives":7,'* ]] || grep '^error' "$folder/log"; then
        exit 1
    fi
    if grep -o 'Level .* is won' "$folder/log" | sort | uniq -d | grep .; then exit 1; fi
    if grep 'there are no more stars' "$folder/log"; then exit 1; fi
    diff <(tr , '\n' <<<"${expected[$preset]}") <(savegame | tr , '\n')
done
