#!/bin/bash
# What the program promises to whoever starts it.
set -euo pipefail
lark=$LARK_BUILD/lark
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
unset DISPLAY WAYLAND_DISPLAY

fail() {
    echo "$1"
    exit 1
}

# A picture of a screen.
"$lark" --shot /template/UI/Developers/Specimen "$folder/new/specimen.png"
[[ $(head -c 4 "$folder/new/specimen.png" | tail -c 3) == PNG ]] || fail "--shot wrote no picture"
for screen in SpecimenInput SpecimenMoving; do "$lark" --shot /template/UI/Developers/$screen "$folder/$screen.png"; done
! cmp --silent "$folder"/Specimen{Input,Moving}.png || fail "the picture of the start still covers the screens"
! "$lark" --shot /nowhere "$folder/nowhere.png" 2> "$folder/errors" || fail "an unknown screen was drawn"
grep -q "there is no screen /nowhere" "$folder/errors" || fail "nobody hears what is wrong with a route"

# The texts of a screen, and a script that fails at its fourth line.
printf '%s\n' 'open /template/UI/Developers/Specimen' 'print' "film $folder/film.png 60" 'tap "No such text"' > "$folder/failing.lark"
! LARK_PATIENCE=0 "$lark" --script "$folder/failing.lark" > "$folder/texts" 2> "$folder/errors" || fail "a failing script succeeded"
grep -q 'Label "Scorecard sent"' "$folder/texts" || fail "print doesn't show the texts"
[[ -s $folder/film.png ]] || fail "the film was lost with the script"
grep -q 'failing.lark:4: "No such text" doesn'"'"'t show' "$folder/errors" || fail "the place of the fault is missing"

# Without a display the first screens become files.
(cd "$folder" && "$lark" > texts)
grep -q "There is no display" "$folder/texts" || fail "nobody hears that there is no display"
[[ -s $folder/out/screens/1.png ]] || fail "the first screen was not drawn"
