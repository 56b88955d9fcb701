#!/bin/bash
# Between two phones: a QR code that another program reads too, and a turned H.264 clip that plays upright.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT

# Red at the left and blue at the right, to be turned clockwise: upright, red is on top.
ffmpeg -nostdin -loglevel error -f lavfi -i color=blue:320x180:10:2 -vf drawbox=0:0:160:180:red:fill \
    -c:v libx264 -pix_fmt yuv420p "$folder/flat.mp4"
ffmpeg -nostdin -loglevel error -i "$folder/flat.mp4" -c copy -metadata:s:v rotate=270 "$folder/clip.mp4"

cat > "$folder/media.lark" << END
phone nora
signin nora
tap CodeButton
wait Code
shot $folder/code.png

phone henrik
camera $folder/code.png
signin henrik
tap CodeButton
tap "Scan"
wait "Friends"
reads FullName "Nora Lindqvist"

phone nora
key back
tap "Feed"
wait "Not a breath of wind"
tap PostPhoto
tap "Choose from your photos"
tap First
tap "How was your round?"
type "My new swing"
tap Submit
wait "Nora Lindqvist uploaded a video."

phone henrik
open /feed
wait "Nora Lindqvist uploaded a video."
tap icon:play_arrow
wait "0:02 / 0:02"
shot $folder/video.png
END
LARK_GALLERY=$folder/clip.mp4 tests/App/with-server "$LARK_BUILD/lark" --script "$folder/media.lark"

link=$(zbarimg --quiet --raw --nodbus "$folder/code.png")
[[ $link == https://lark.links.corvel.example\?*ref=* ]] || { echo "The code reads: $link"; exit 1; }

# The stronger of red and blue at a height of the picture.
colour() {
    ffmpeg -nostdin -loglevel error -i "$folder/video.png" -vf "crop=2:2:540:$1" -f rawvideo -pix_fmt rgb24 - \
        | od -An -tu1 -N3 | awk '{ print ($1 > $3 + 100 ? "red" : $3 > $1 + 100 ? "blue" : "neither") }'
}
[[ "$(colour 500) $(colour 1400)" == "red blue" ]] || { echo "The clip shows $(colour 500) above $(colour 1400)"; exit 1; }
