#!/bin/bash
# Holds src/Lark to the layers of docs/architecture.md: a file includes only what lies in its own layer or below.
set -euo pipefail
cd "$(dirname "$0")/../../src/Lark"

base='Base|Texts'
ground='Storage|Api|ServerEvents|Analytics|Settings|Shell|Controls'
# Features whose models others build on. A model may use those that stand before its own feature.
models='Maps Media Ads Courses Handicaps Game Api Setup Social Statistics'

# Lines to find among "file:what it includes".
wrong="^($base)/.*:(?!Lark/($base)/)"
lower=$base
for feature in $models; do
    lower+="|$feature/Model"
    wrong+="|^$feature/Model/.*:(?!Lark/($lower)/)"
done
wrong+="|^(?<own>\w+)/Model/.*:(?!Lark/($lower|\k<own>/Model)/)"
wrong+="|^($ground)/(?!Model/|Services/|Screens/|Start\.).*:Lark/\w+/(Services|Screens)/"
wrong+="|^\w+/Services/.*:Lark/\w+/Screens/"
wrong+="|^(?!\w+/Start\.).*:Lark/\w+/Start\.h|:App/"

if grep --recursive --only-matching --perl-regexp '^#include "\K(Lark|App)/[^"]*' -- * | grep --perl-regexp "$wrong"; then
    echo "These files include what lies above them"
    exit 1
fi
if find . -type f | grep --extended-regexp --invert-match "^./($base|$ground|\w+/(Model|Services|Screens))/|/Start\.(h|cpp)$"; then
    echo "These files lie in no layer: they belong in Model, Services or Screens"
    exit 1
fi
