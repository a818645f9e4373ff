#!/bin/bash
# Lets one player use two devices, while the backend is often unavailable and the devices are switched off without
# warning. When the backend is back, both devices must have the profile with more progress. Takes about six minutes.
#     cloud_saves.sh build/dev/bin [seed]
. "$(dirname "$0")/programs.sh"
RANDOM=${1:-1}
open_backend

xp() { # device
    grep --only-matching --max-count=1 '"Xp": *[0-9]*' "$folder/$1/Quorbel/guest_profile.json" | tr --complement --delete 0-9
}
start_up() {
    play "$1" -api "$api" -noconsent "${@:2}"
    await 60 "Çevrimiçi servis" "$1"
}
visit() { # as long as a sync may take
    start_up "$1"
    sleep 8
    end "$1" TERM
    forget "$1"
}
disturb() {
    while sleep $((RANDOM % 5)); do
        curl --silent --output /dev/null --data '{"kind": "silence", "count": 0}' "${api#http://}/faults"
        sleep $((RANDOM % 8))
        curl --silent --output /dev/null --request DELETE "${api#http://}/faults"
    done
}

visit phone
cp --recursive "$folder/phone" "$folder/tablet" # with the same account
for ((evening = 1; evening <= 3; ++evening)); do
    disturb &
    program[disturber]=$!
    for device in phone tablet; do start_up "$device" -quickplay -nogameserver; done
    await 200 "Tur bitti" phone tablet
    for device in phone tablet; do
        sleep $((RANDOM % 6))
        end "$device" "$([ $((RANDOM % 2)) = 0 ] && echo TERM || echo KILL)"
    done
    end disturber
    curl --silent --output /dev/null --request DELETE "${api#http://}/faults"
    forget phone tablet

    most=$(($(xp phone) > $(xp tablet) ? $(xp phone) : $(xp tablet)))
    for device in phone tablet phone; do visit "$device"; done
    say "evening $evening: at most $most, now $(xp phone) on the phone and $(xp tablet) on the tablet"
    [ "$(xp phone)" = "$(xp tablet)" ] && [ "$(xp phone)" -ge "$most" ] || fail "progress was lost"
done
