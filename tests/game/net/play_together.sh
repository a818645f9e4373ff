#!/bin/bash
# Plays a short network match between two copies of the game on this machine. Both must reach the results and log the
# same winner.    play_together.sh build/dev/bin/quorbel [mode]
game=$1 mode=${2:-hexfall}
folder=$(mktemp -d)
programs=()
trap 'kill "${programs[@]}" 2>/dev/null; wait; rm -rf "$folder"' EXIT

play() { # name, options
    XDG_DATA_HOME=$folder/$1 SDL_VIDEODRIVER=offscreen "$game" -size 64x36 -quality low -nosound -offline -autoplay \
        "${@:2}" >"$folder/$1.log" 2>&1 &
    programs+=($!)
}
winner() { grep --only-matching --max-count=1 'kazanan koltuk [0-9]*' "$folder/$1.log"; }

port=$((20000 + $$ % 30000))
play host -nethost -netport $port -netwait 60 -norbleshotmode "$mode"
play guest -netjoin "127.0.0.1:$port"

for ((second = 0; second < 170; ++second)); do
    sleep 1
    if [ -n "$(winner host)" ] && [ -n "$(winner guest)" ]; then
        echo "$mode after $second s: $(winner host), $(winner guest)"
        [ "$(winner host)" = "$(winner guest)" ]
        exit
    fi
done
echo "No results"
tail -n 15 "$folder"/*.log
exit 1
