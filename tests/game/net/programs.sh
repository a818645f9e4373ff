# Functions for scripts that start several copies of the game on this machine, each with its own player. All copies are
# stopped when the script ends.    . programs.sh build/dev/bin
bin=$(readlink -f "$1")
shift
folder=$(mktemp -d)
port=$((20000 + $$ % 4000 * 10)) # the game's; the next ones are free too
declare -A program
trap 'kill "${program[@]}" 2>/dev/null; wait; rm -rf "$folder"' EXIT

start() { # name, program, options: writes name.log
    mkdir -p "$folder/$1"
    touch "$folder/$1.log"
    XDG_DATA_HOME=$folder/$1 SDL_VIDEODRIVER=offscreen "$bin/$2" "${@:3}" >>"$folder/$1.log" 2>&1 &
    program[$1]=$!
}
serve() { start "$1" quorbel -server -port "$port" -statusport 0 "${@:2}"; }

# For games with accounts.
api=http://127.0.0.1:$((port + 1))
open_backend() {
    start api apiserver -port $((port + 1)) -servertoken secret
    await 10 "$api" api
}
open_server() {
    serve server -api "$api" -servertoken secret -publichost 127.0.0.1
    await 20 "lobi boş" server
}

play() { start "$1" quorbel -size 64x36 -quality low -nosound -autoplay "${@:2}"; }
end() { # name, signal: as a crash does
    kill "-${2:-KILL}" "${program[$1]}"
    wait "${program[$1]}" 2>/dev/null
    unset "program[$1]"
}

tells() { grep --quiet --extended-regexp "$1" "$folder/$2.log"; }
await() { # seconds, what their logs must tell, names
    local deadline=$((SECONDS + $1)) what=$2 name
    for name in "${@:3}"; do
        until tells "$what" "$name"; do
            ((SECONDS < deadline)) || fail "$name has not told \"$what\" within $1 s"
            sleep 0.1
        done
    done
}
forget() { for name in "$@"; do : >"$folder/$name.log"; done; } # what their logs told

winner() { grep --only-matching 'kazanan koltuk -\?[0-9]*' "$folder/$1.log" | tail -n 1; }
agree() { # names: all have the same winner
    [ "$(for name in "$@"; do winner "$name"; done | sort --unique | wc --lines)" = 1 ] || fail "they name several winners"
}

memory() { awk '/VmHWM/ { print int($2 / 1024) }' "/proc/${program[$1]}/status"; } # at most, in MB

say() { echo "$(date +%T) $*"; }
fail() {
    say "FAILED: $*"
    tail -n "${LINES_OF_LOG:-12}" "$folder"/*.log
    exit 1
}
