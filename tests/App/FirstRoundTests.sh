#!/bin/bash
# A new golfer joins a challenge and plays a first round, all by tapping. It earns an achievement and moves the challenge.
# She lives in Norway, for which the full-screen ads are booked.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT

# holes FIRST LAST: a new golfer gets a hint on three of them.
holes() {
    for hole in $(seq "$1" "$2"); do
        [[ $hole == [124] ]] && printf '%s\n' 'wait HintTarget' 'tap "Got it"' 'gone HintTarget'
        printf '%s\n' "reads CurrentHole \"$hole\"" 'tap Tile' 'tap Key5' 'tap "Done"'
    done
}

cat > "$folder/round.lark" << END
position 59.3293 18.0686
open /main
tap "Create account"
tap "First name"
$(printf 'type "%s"\nkey return\n' Tove Holm tove.holm@lark.example secret1 secret1)
tap TermsSwitch
tap "Continue"
tap "Search countries"
type "nor"
tap "Norway"
tap "Search clubs"
type "golf"
tap "Golfklubb"
wait "What is your handicap?"
tap "1"
tap "8"
tap "Done"
wait "When were you born?"
tap "Continue"
tap "Female"
tap "No, thanks"
wait "Stay in the game"
tap "No, thanks"
tap "Next"
wait "When your friends are"
tap "Next"
wait "Ready to tee off?"
tap "Done"

tap "Play golf"
tap "Set up a round"
wait "Birdie hunt"
fling PromoPager left 700
wait "Ten rounds"
tap Panel/Join
wait "Joined"
tap SkipPromotion
tap "18 holes"
tap NextButton
wait SwapButton
tap NextButton
tap "Start round"
$(holes 1 9)
wait FullscreenAdObject
gone FullscreenAdObject
$(holes 10 18)
tap ConfirmButton
tap "End round"
tap "See more"
tap "Continue"

tap "Collect all"
tap "Done"
tap Challenges
drag List up 600
tap "Ten rounds"
reads OwnScore "1/10"
END
tests/App/with-server "$LARK_BUILD/lark" --script "$folder/round.lark"
