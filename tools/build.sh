#!/usr/bin/env bash
# tools/build.sh PRESET [TARGETS]: configures when needed and builds. It shows how far it is, and the whole log only when
# the build fails.
set -euo pipefail
cd "$(dirname "$0")/.."
preset=$1
shift
log=build/$preset.log
mkdir -p build

build() {
    { [ -e "build/$preset/build.ninja" ] || cmake --preset "$preset"; } && cmake --build "build/$preset" --target "$@"
}

# One line that is written anew in a terminal; elsewhere one for each tenth. A short build says nothing.
progress() {
    local step='^\[([0-9]+)/([0-9]+)\]' shown=-1 line percent
    while IFS= read -r line; do
        [[ $line =~ $step ]] && ((BASH_REMATCH[2] >= 20)) || continue
        percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2]))
        if [ -t 1 ]; then
            printf '\rBuilding (%s): %3d %%' "$preset" "$percent"
        elif ((shown < 0 || percent / 10 > shown / 10)); then
            echo "Building ($preset): $percent %"
        fi
        shown=$percent
    done
    if [ -t 1 ] && ((shown >= 0)); then echo; fi
}

if ! build "$@" 2>&1 | tee "$log" | progress >&2; then
    cat "$log"
    exit 1
fi
