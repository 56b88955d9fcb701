#!/bin/bash
# What a passing script can't show of its steps: that they fail when they should, and what happens to the processes.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
status=0

# fails REASON STEP...: the last step must fail for that reason.
fails() {
    local reason=$1
    shift
    printf '%s\n' 'open /template/UI/Developers/SpecimenDevice' "$@" > "$folder/steps.lark"
    if LARK_PATIENCE=0 "$LARK_BUILD/lark" --script "$folder/steps.lark" 2> "$folder/errors"; then
        echo "This passed: $*"
        status=1
    elif ! grep -q "steps.lark:$(($# + 1)): .*$reason" "$folder/errors"; then
        echo "This didn't fail at its last step with '$reason': $*"
        grep "steps.lark" "$folder/errors" || tail "$folder/errors"
        status=1
    fi
}

fails '"4" doesn.t show' 'position 14.2 8' 'wait "14.20000"' 'wait "4"'
fails 'reads "In front", not "front"' 'wait "front"' 'reads Focus "front"'
fails '"In front" is covered by .*Popup' 'tap "Open a popup"' 'wait 1' 'wait "In front"'
fails '"Focus" is covered by .*Popup' 'tap "Open a popup"' 'wait 1' 'reads Focus "In front"'
fails '"Translated" is covered by Keyboard' 'keyboard on' 'wait Translated' 'tap "Note"' 'wait 1' 'tap Translated'
fails 'Lark is in the background' 'background' 'tap Pad'
fails 'an exception was logged: .*Thrown on purpose' 'tap "Throw in a handler"'
fails 'an exception was logged: .*Thrown on purpose' 'tap "Throw and report"'
fails 'no golfer, or more than one, is called nobody' 'signin nobody'
fails 'clock needs' 'clock forward 2'

# A film is saved when it is full or Lark closes. So it shows that time passes on a phone that isn't in use, and that a
# kill closes nothing.
cat > "$folder/steps.lark" << END
screen 108 192
film $folder/full.png 5
phone 2
wait 6
phone 1
kill
film $folder/killed.png 60
kill
END
"$LARK_BUILD/lark" --script "$folder/steps.lark" 2> "$folder/errors" || { tail "$folder/errors"; status=1; }
[[ -s $folder/full.png ]] || { echo "Time stood still on the other phone"; status=1; }
[[ ! -e $folder/killed.png ]] || { echo "Lark could still save after the kill"; status=1; }
exit $status
