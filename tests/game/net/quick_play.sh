#!/bin/bash
# Starts a server and eight players who press PLAY. Every match must finish, and all nine must log the same winner.
# Takes about two minutes per game.    quick_play.sh build/dev/bin [sumo race ...]
. "$(dirname "$0")/programs.sh"
[ $# -gt 0 ] || set -- sumo drops race hotpotato koth hexfall soccer

players=(one two three four five six seven eight)
for mode in "$@"; do
    serve server -minplayers 8 -lobbyseconds 3 -servermodes "$mode"
    for player in "${players[@]}"; do
        play "$player" -offline -quickplay -gameserver "127.0.0.1:$port"
    done
    await 90 "Ağ maçı kuruldu: $mode" server "${players[@]}"
    await 240 "kazanan koltuk" server "${players[@]}"
    agree server "${players[@]}"
    say "$mode: $(winner server), the server took $(memory server) MB"
    for name in server "${players[@]}"; do end "$name"; done
    forget server "${players[@]}"
done
