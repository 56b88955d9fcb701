#!/bin/bash
# Holds src/Lark to the layers of docs/architecture.md: a file includes only what lies in its own layer or below.
set -euo pipefail
cd "$(dirname "$0")/../../src/Lark"

base='Base|Texts'
# What lies in a layer may use the features that stand before its own. Those on which no other builds aren't listed.
models='Maps Media Ads Courses Handicaps Game Api Setup Social Statistics'
ground='Storage Api Analytics Settings Shell ServerEvents Controls'
services='Media Courses Handicaps Social Achievements GameSession Maps Results Setup Tournaments'

# Lines to find among "file:what it includes".
wrong="^($base)/.*:(?!Lark/($base)/)"
lower=$base
add_layer() { # The folder below the feature, and the order.
    for feature in $2; do
        lower+="|$feature$1"
        wrong+="|^$feature$1/.*:(?!Lark/($lower)/)"
    done
    wrong+="|^(?<own>\w+)$1/.*:(?!Lark/($lower|\k<own>$1)/)"
    lower+="|\w+$1"
}
add_layer /Model "$models"
add_layer '(?!/(Model|Services|Screens|Start\.))' "$ground"
add_layer /Services "$services"
wrong="(?J)$wrong|^(?!\w+/Start\.).*:Lark/\w+/Start\.h|:App/"

if grep --recursive --only-matching --perl-regexp '^#include "\K(Lark|App)/[^"]*' -- * | grep --perl-regexp "$wrong"; then
    echo "These files include what lies above them"
    exit 1
fi
if find . -type f | grep --extended-regexp --invert-match "^./($base|${ground// /|}|\w+/(Model|Services|Screens))/|/Start\.(h|cpp)$"; then
    echo "These files lie in no layer: they belong in Model, Services or Screens"
    exit 1
fi
