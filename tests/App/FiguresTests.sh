#!/bin/bash
# Nora and Jonas play nine holes. Then Nora corrects a score, and at last she removes the round from her history. Whatever
# has happened to it, all pages of both phones tell the same.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT

# pages PHONE RESULT STROKES ROUNDS: its golfer's round on the home page, in the history, in its summary and on the board,
# in the statistics of the course, and in the number on the profile. Nora's result against par is $nora.
pages() {
    cat << END
phone $1
open /feed
open /landingpage
wait 2
drag StatisticsTile up 450
reads RoundCard/Outcome "$2"
open /profile/0/playedrounds/all
tap Search
type "Grantorpet"
key return
wait "Search results"
reads Outcome "$2"
tap Round
reads Gross/Line/Value "$3"
reads Net/ToPar "${2#* }"
tap "Leaders"
reads Head/ToPar "$nora"
reads Head/ToPar 2 "+8"
key back
tap "Grantorpet,"
drag Card up 1200
reads Average "$3.0 Average score"
open /ownprofile
reads Rounds "$4 Rounds"
END
}

cat > "$folder/round.lark" << END
phone nora
position 59.280241 17.949744
signin nora
tap "Play golf"
tap "Set up a round"
tap SkipPromotion
tap "Front 9"
tap NextButton
wait SwapButton
tap NextButton
tap Free
tap "Jonas Ekberg"
tap "Done"
tap "Start round"
$(for hole in $(seq 9); do
    printf '%s\n' "reads CurrentHole \"$hole\"" 'tap Tile' 'tap Key5' 'tap "Done"' 'tap Key6' 'tap "Done"'
done)

phone jonas
signin jonas.ekberg
tap "Play golf"
tap Round
tap LeadersTab
reads Head/ToPar "+1"
reads Head/ToPar 2 "+8"

phone nora
tap ConfirmButton
tap "End round"
wait FriendsOnCourse
$(nora=+1 pages nora "1st +1" 45 62)
$(nora=+1 pages jonas "2nd +8" 54 17)

phone nora
open /landingpage
wait 2
drag StatisticsTile up 450
tap RoundCard
tap "Edit"
tap "Scores and statistics"
tap "SI 11"
tap Key6
tap "Done"
reads Total "46"
tap PrimaryButton
wait "Net score"
$(nora=+2 pages nora "1st +2" 46 62)
$(nora=+2 pages jonas "2nd +8" 54 17)

phone nora
open /landingpage
wait 2
drag StatisticsTile up 450
tap RoundCard
tap "Edit"
tap "Delete round"
tap "Remove myself from the round"
tap "Yes, remove this round"
reads OwnerName "Jonas Ekberg"
tap OwnerName
tap "Confirm"
reads RoundsTitle "Played rounds (61)"
open /profile/0/playedrounds/all
tap Search
type "Grantorpet"
key return
gone "with Ekberg"
open /ownprofile
reads Rounds "61 Rounds"
$(nora=+2 pages jonas "2nd +8" 54 17)
END
tests/App/with-server "$LARK_BUILD/lark" --script "$folder/round.lark"
