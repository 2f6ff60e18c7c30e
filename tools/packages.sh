#!/usr/bin/env bash
# Installs the Debian packages that the game needs, and does nothing when all are there.
set -euo pipefail

packages=(
    clang-16 lld-16 libclang-rt-16-dev cmake ninja-build ccache pkg-config
    libboost1.81-dev nlohmann-json3-dev libglm-dev
    libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev librsvg2-dev libpng-dev libvorbis-dev
    librecast-dev libssl-dev libcurl4-openssl-dev libminizip-dev libimgui-dev libstb-dev
    libgtest-dev libbenchmark-dev
    fonts-quicksand libgl1-mesa-dri libegl1 libgles2
)

installed=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null || true)
missing=()
for package in "${packages[@]}"; do
    [[ $installed =~ (^|$'\n')"installed $package"($'\n'|$) ]] || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0

echo "Installing: ${missing[*]}"
sudo=()
[ "$(id -u)" -eq 0 ] || sudo=(sudo)
"${sudo[@]}" apt-get update -qq
"${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
