#!/usr/bin/env bash
# tools/tiles/show.sh PICTURE.png [release]: all tiles in all their states on one picture, as the game draws them.
set -euo pipefail
picture=$(realpath "$1")
cd "$(dirname "$0")/../.."
preset=${2:-release}
tools/build.sh "$preset" vardenne levels assets
content=$(mktemp -d)
trap 'rm -r "$content"' EXIT
mkdir "$content/Levels"
cp assets/LevelSources/legend.json tools/tiles/Level_900.txt "$content"
"build/$preset/tools/levels" "$content" "$content/Levels"
SDL_AUDIODRIVER=dummy "build/$preset/vardenne" --headless --content "$content" --level 900 --seed 1 --size 1500x2400 --seconds 9 \
    --screenshot "$picture" >/dev/null
