#!/usr/bin/env bash
# bench/soak/kills.sh [KILLS]: the bots play the story and are killed at random moments, then started again on the same
# folder until it is finished; story after story, until so many kills have happened. Needs build/release/vardenne-debug.
# Each story must end with all thirty levels won, no star left over or missing, and no error in any of its runs.
set -euo pipefail
cd "$(dirname "$0")/../.."
wanted=${1:-1000}
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT

kills=0 stories=0
while ((kills < wanted)); do
    stories=$((stories + 1))
    rm -rf "$folder/player" "$folder/log"
    while :; do
        status=0
        result=$(timeout -s KILL "$((RANDOM % 1200 + 300))e-3" build/release/vardenne-debug --headless \
            --automation Story --seed $((stories * 1000 + kills)) --data "$folder/player" 2>>"$folder/log") || status=$?
        ((status == 137)) || break
        kills=$((kills + 1))
    done 2>/dev/null
    echo "Story $stories, $kills kills so far: $result"
    if ((status != 0)) || [[ $result != *'"finished"'*'"level":31,"stars":0,'* ]] || grep '^error' "$folder/log"; then
        exit 1
    fi
done
