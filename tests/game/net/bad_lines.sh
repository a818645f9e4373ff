#!/bin/bash
# Plays with eight players and a server over a simulated bad connection with a round-trip time of 100 ms. With 5 %
# packet loss in each direction, all matches must finish, with the same results for everybody. With 25 %, nobody may be
# disconnected for four minutes. Takes about ten minutes.
#     bad_lines.sh build/dev/bin [sumo race ...]
. "$(dirname "$0")/programs.sh"
[ $# -gt 0 ] || set -- hexfall soccer

players=(one two three four five six seven eight)
join() { # loss in per cent, then options of the server
    start line bad_line $((port + 2)) "127.0.0.1:$port" -delay 45 -jitter 10 -loss "$1" -seed 3
    serve server -minplayers 8 -lobbyseconds 3 "${@:2}"
    for player in "${players[@]}"; do play "$player" -offline -netjoin "127.0.0.1:$((port + 2))"; done
    await 90 "Ağ maçı kuruldu" server "${players[@]}"
}
leave() {
    for name in line server "${players[@]}"; do end "$name"; done
    forget server "${players[@]}"
}

for mode in "$@"; do
    join 5 -servermodes "$mode"
    await 240 "kazanan koltuk" server "${players[@]}"
    agree server "${players[@]}"
    say "$mode at 5 %: $(winner server)"
    leave
done

join 25
for ((minute = 1; minute <= 4; ++minute)); do
    sleep 60
    for player in "${players[@]}"; do tells "bağlantı koptu" "$player" && fail "$player was disconnected"; done
    say "minute $minute at 25 %: all are there"
done
