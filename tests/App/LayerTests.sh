#!/bin/bash
# Holds src/Lark to the layers of docs/architecture.md: a file includes only what lies in its own layer or below.
set -euo pipefail
cd "$(dirname "$0")/../../src/Lark"

# Features whose models others build on. A model may use those that stand before its own feature.
models='Maps Media Ads Courses Handicaps Game Api Setup Social Statistics'

{ find . -type f -printf '%P\n'; grep --recursive --only-matching '^#include "\(Lark\|App\)/[^"]*' -- *; } | awk -F '[:"]' -v models="$models" '
    function layer(path,    part, count) {
        count = split(path, part, "/")
        if (part[1] ~ /^(Base|Texts)$/) return 1
        if (part[2] == "Model") return 2
        if (part[2] == "Services") return 4
        if (part[2] == "Screens") return 5
        if (count == 2 && part[2] ~ "^Start\\.(h|cpp)$") return 6
        if (part[1] ~ /^(Storage|Api|ServerEvents|Analytics|Settings|Shell|Controls)$/) return 3
        return 0
    }
    function isAbove(path, other,    feature, others) {
        feature = substr(path, 1, index(path, "/") - 1)
        others = substr(other, 1, index(other, "/") - 1)
        return feature != others && (!place[others] || place[feature] && place[feature] < place[others])
    }
    BEGIN {
        split("the base,the models,the ground,the services,the screens,the starts,the application", name, ",")
        count = split(models, order, " ")
        for (i = 1; i <= count; ++i) place[order[i]] = i
    }
    NF == 1 && layer($1) == 0 { print $1 " lies in no layer: it belongs in Model, Services or Screens"; failed = 1 }
    NF > 1 && layer($1) > 0 {
        used = $3 ~ /^App\// ? 7 : layer(substr($3, 6))
        if (used > layer($1)) { print $1 " (" name[layer($1)] ") includes " $3 " (" name[used] ")"; failed = 1 }
        if (used == 2 && layer($1) == 2 && isAbove($1, substr($3, 6))) {
            print $1 " includes " $3 ", but models build on each other in this order: " models
            failed = 1
        }
    }
    END { exit failed }'
