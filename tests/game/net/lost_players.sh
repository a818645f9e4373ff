#!/bin/bash
# Kills a player, the game server or the host during a match in a room. Within 15 seconds, the others must play on or be
# back in the menu, and lost players can return for the next match. Then does the same in quick play. Takes about seven
# minutes.
#     lost_players.sh build/dev/bin
. "$(dirname "$0")/programs.sh"

open_backend

meet() { # server or direct
    for role in host guest; do
        play "$role" -api "$api" -roomtest "$role" -roomtestdir "$folder/shared" -roomtestmode koth
    done
    await 120 "in match .* humans=2" host guest
    await 1 "start net=$1" host guest
    sleep 8
}
part() { # those who are left have judged the match, and go
    for name in "$@"; do
        wait "${program[$name]}"
        unset "program[$name]"
    done
    forget server host guest
}

open_server
meet server
end guest
await 15 "results reached winner=name.you" host
say "a member is gone: the other one wins"
part host

meet server
end server
await 15 "results not reached" host guest
say "the server is gone: both are in the menu"
part host guest

meet direct
end host
await 15 "results not reached" guest
say "the host is gone: the other one is in the menu"
part guest

open_server
meet server
await 300 "RESULT: PASS" host guest
say "and all play together again"
end server
forget server

search() { play "$1" -offline -quickplay -gameserver "127.0.0.1:$port"; }
serve server -lobbyseconds 8 -servermodes koth
for player in one two three; do search "$player"; done
await 90 "Ağ maçı kuruldu" server one two three
sleep 8
end one
forget one
search one
await 240 "kazanan koltuk" server two three
agree server two three
await 60 "Ağ maçı kuruldu" one
say "quick play goes on without a player, and with him again"
sleep 8
end server
await 15 "bağlantı koptu" one
say "the server is gone, and he knows"
