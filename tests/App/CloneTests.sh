#!/bin/bash
# The sources can be compiled in a folder with any name.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
clone="$folder/my golf (new)"
mkdir --parents "$clone/out/quick"
cp --recursive tools "$clone"
cd "$clone/out/quick"
echo 'int main() {}' > "$clone/main.cpp"
CCACHE_RECACHE=1 "$clone/tools/compile" clang++-19 -c "$clone/main.cpp" -o main.o
[[ -s main.o ]]
