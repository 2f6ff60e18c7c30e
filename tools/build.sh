#!/usr/bin/env bash
# tools/build.sh PRESET [TARGETS]: configures when needed and builds; prints the whole log only when that fails.
set -euo pipefail
cd "$(dirname "$0")/.."
preset=$1
shift
log=build/$preset.log
mkdir -p build
if ! { { [ -e "build/$preset/build.ninja" ] || cmake --preset "$preset"; } && cmake --build "build/$preset" --target "$@"; } >"$log" 2>&1; then
    cat "$log"
    exit 1
fi
