#!/usr/bin/env bash
# tools/build.sh PRESET [TARGETS]: configures when needed and builds. It shows how far it is, and the whole log only when
# the build fails.
set -euo pipefail
cd "$(dirname "$0")/.."
preset=$1
shift
folder=build/$preset
log=$folder.log
mkdir -p build

# Two builds in one folder would write the same files.
exec 9>"$folder.lock"
flock -n 9 || { echo "Waiting for another build to end" >&2 && flock 9; }

# A build knows all files by where they lay. After the checkout has been moved or copied it begins anew.
home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
[ -z "$home" ] || [ "$home" -ef . ] || rm -r "$folder"

# The system's headers that are precompiled, and a checksum of them and of the compiler's version as they were then.
pch=CMakeFiles/engine.dir/cmake_pch.hxx.pch
checksum=$folder/headers.sum
headers() { ninja -C "$folder" -t deps $pch | sed -n 's|^    /usr|/usr|p'; }
fingerprint() { { clang++-16 --version && headers | xargs cat; } | sha256sum; }

# After an update of the system these may differ, with dates that are older than the build: it would not compile them anew
# and then refuse them. So it counts when they came to this machine; the compiler brings headers of its own.
heed_updates() {
    local since=$checksum news
    [ -e "$folder/$pch" ] || return 0
    [ -e "$since" ] || since=$folder/$pch
    news=$(headers | xargs -r sh -c 'find "$@" -newercm "$0" -print -quit 2>&1' "$since")
    if [ -n "$news" ] && ! fingerprint | cmp -s - "$checksum"; then
        rm "$folder/$pch"
        export CCACHE_RECACHE=1 # it may hold what was compiled with the old ones
    fi
}

build() {
    { [ -e "$folder/build.ninja" ] || cmake --preset "$preset"; } || return
    heed_updates
    cmake --build "$folder" --target "$@" || return
    [ ! -e "$folder/$pch" ] || [ "$checksum" -nt "$folder/$pch" ] || fingerprint >"$checksum"
}

# One line that is written anew in a terminal; elsewhere one for each tenth. A short build says nothing.
progress() {
    local step='^\[([0-9]+)/([0-9]+)\]' shown=-1 line percent
    show() {
        if [ -t 1 ]; then
            printf '\rBuilding (%s): %3d %%' "$preset" "$1"
        elif ((shown < 0 || $1 / 10 > shown / 10)); then
            echo "Building ($preset): $1 %"
        fi
        shown=$1
    }
    [ -e "$folder/build.ninja" ] || show 0
    while IFS= read -r line; do
        [[ $line =~ $step ]] && ((BASH_REMATCH[2] >= 20)) || continue
        percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2]))
        show "$percent"
    done
    if [ -t 1 ] && ((shown >= 0)); then echo; fi
}

if ! build "$@" 2>&1 | tee "$log" | progress >&2; then
    cat "$log"
    exit 1
fi
