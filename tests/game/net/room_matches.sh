#!/bin/bash
# Lets two friends with accounts meet in a room and play on a game server: three complete matches, then one that the
# guest leaves. Takes about four minutes.    room_matches.sh build/dev/bin [sumo,race,soccer]
. "$(dirname "$0")/programs.sh"
open_backend
open_server

meet() { # options
    for role in host guest; do play "$role" -api "$api" -roomtest "$role" -roomtestdir "$folder/shared" "$@"; done
    await 900 "RESULT" host guest
    for role in host guest; do
        wait "${program[$role]}" || fail "$role ended with $?"
        unset "program[$role]"
    done
    say "$*"
    grep "results\|standings" "$folder/host.log"
    forget host guest
}
meet -roomtestgames 3 -roomtestmodes "${1:-sumo,race,soccer}"
meet -roomtestforfeit -roomtestmode koth
