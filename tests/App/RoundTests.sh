#!/bin/bash
# A whole round by tapping, from the play button to the history. Two phones score it together, and one of them has no
# network for six holes and is killed. A third follows it with the view code, and a fourth has the one to play.
# The pictures of the README come from here: out/pictures.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT

# holes FIRST LAST: Jonas takes five strokes on each, and Maja six. Both collect statistics.
holes() {
    for hole in $(seq "$1" "$2"); do
        printf '%s\n' "reads CurrentHole \"$hole\"" 'tap Tile' 'tap Key5' 'tap "Done"' 'tap Key6' 'tap "Done"'
    done
}

cat > "$folder/round.lark" << END
phone jonas
position 59.3293 18.0686
signin jonas.ekberg
shot out/pictures/home.png
tap "Play golf"
tap "Set up a round"
tap SkipPromotion
tap "18 holes"
tap NextButton
wait SwapButton
tap NextButton
tap Free
tap "Search players"
type "Forsell"
tap "Maja Forsell"
tap "Done"
tap ShareButton
copy Join/Code "$folder/join-code"
copy View/Code "$folder/view-code"
key back
tap "Start round"
$(holes 1 6)
shot out/pictures/score-entry.png
tap LeadersTab
reads Thru "6"

phone walter
signin walter.pennick
tap "Play golf"
tap "Join with a code"
tap Code
paste "$folder/view-code"
tap "Join game"
reads Thru "6"

phone aino
signin aino.korpela
tap "Play golf"
tap "Join with a code"
tap Code
paste "$folder/join-code"
tap "Join game"
tap "Join group"
reads CurrentHole "7"
wait "You don't play in this group."
wait "Play too"

phone maja
signin maja.forsell
tap "Play golf"
tap Round
reads CurrentHole "7"
network off
$(holes 7 12)
kill
start
reads CurrentHole "13"
network on
$(holes 13 18)
tap ConfirmButton
wait "108/95"
tap "End round"
reads Strokes "108"
tap "See more"
tap "Continue"
gone "Continue"
kill
start
open /profile/0/playedrounds/0
drag "Harbour Open" up 700
wait "with Ekberg"
wait "2nd"
wait "+23"

phone jonas
drag Board down 700
reads Thru "F"
reads Result "70"
reads Result 2 "95"
tap "Jonas Ekberg"
wait "90/70"
shot out/pictures/leaderboard.png

phone walter
drag Board down 700
reads Thru "F"
tap "Maja Forsell"
wait "108/95"
END
tests/App/with-server "$LARK_BUILD/lark" --script "$folder/round.lark"
