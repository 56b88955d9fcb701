#!/bin/bash
# Holds src/Lark to the layers of docs/architecture.md: a file includes only what lies in its own layer or below.
set -euo pipefail
cd "$(dirname "$0")/../../src/Lark"

{ find . -type f -printf '%P\n'; grep --recursive --only-matching '^#include "\(Lark\|App\)/[^"]*' -- *; } | awk -F '[:"]' '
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
    BEGIN { split("the base,the models,the ground,the services,the screens,the starts,the application", name, ",") }
    NF == 1 && layer($1) == 0 { print $1 " lies in no layer: it belongs in Model, Services or Screens"; failed = 1 }
    NF > 1 && layer($1) > 0 {
        used = $3 ~ /^App\// ? 7 : layer(substr($3, 6))
        if (used > layer($1)) { print $1 " (" name[layer($1)] ") includes " $3 " (" name[used] ")"; failed = 1 }
    }
    END { exit failed }'
