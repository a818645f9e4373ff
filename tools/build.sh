# shellcheck shell=bash
# Shared by ./play and ./check: installs missing packages from packages.txt and builds the game.

root=$(dirname "$(dirname "$(readlink -f "${BASH_SOURCE[0]}")")")
preset=${QUORBEL_PRESET:-dev} # a preset from CMakePresets.json
build=$root/build/$preset

say() { printf '%s\n' "$@" >&2; }

missing_packages() {
    local installed package command
    installed=$'\n'$(dpkg-query --show --showformat '${db:Status-Status} ${Package}\n')$'\n'
    while read -r package command; do
        case $package in '' | '#'*) continue ;; esac
        [[ $command == @* && $command != "@$preset" ]] && continue
        [[ $installed == *$'\n'"installed $package"$'\n'* ]] && continue
        [[ $command ]] && command -v "$command" >/dev/null && continue
        printf '%s ' "$package"
    done <"$root/packages.txt"
}

as_root() { if [[ $EUID == 0 ]]; then "$@"; else sudo "$@"; fi; }

install_packages() {
    as_root true || return
    as_root apt-get update # may fail: the package source that doesn't answer may not be needed
    as_root env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=600 \
        install --yes --no-install-recommends "$@"
}

install_missing() {
    local missing log
    if ! command -v dpkg-query >/dev/null; then
        say "This is not Debian, so what packages.txt lists has to be there already."
        return
    fi
    read -ra missing <<<"$(missing_packages)"
    [[ ${missing[*]} ]] || return 0
    say "Installing what is missing: ${missing[*]}"
    log=$(mktemp)
    if ! install_packages "${missing[@]}" >"$log" 2>&1; then
        cat "$log" >&2
        say "" "These packages are missing and could not be installed. Someone who may do so here runs:" \
            "    apt-get install ${missing[*]}"
        exit 1
    fi
    rm "$log"
}

# Shows the progress in a single line; shows nothing when the output isn't a terminal.
show_progress() {
    local line
    while read -r line; do
        [[ -t 2 && $line =~ ^\[([0-9]+)/([0-9]+)\] ]] && printf '\rBuilding: %s of %s ' "${BASH_REMATCH[@]:1}" >&2
    done
    [[ ! -t 2 ]] || printf '\r\033[K' >&2
}

configure_and_build() {
    local anew=()
    # CMake's files hold the path of the source tree, so they must be made anew when it was moved or copied.
    [[ ! -e $build/CMakeCache.txt ]] || grep --quiet --line-regexp --fixed-strings \
        "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$build/CMakeCache.txt" || anew=(--fresh)
    [[ ! ${anew[*]} && $build/build.ninja -nt $root/CMakePresets.json ]] ||
        cmake -S "$root" --preset "$preset" "${anew[@]}" || return
    cmake --build "$build" --target "$@"
}

# build_targets TARGET...
build_targets() {
    install_missing
    mkdir -p "$build"
    {
        # Two builds in one folder would delete each other's files, so the second one waits for the first.
        if ! flock --nonblock 9; then
            say "Another build is running in this folder. Waiting for it."
            flock 9
        fi
        configure_and_build "$@" 2>&1 9>&- | tee "$build/build.log" | show_progress
        [[ ${PIPESTATUS[0]} == 0 ]] && return
        cat "$build/build.log" >&2
        say "The build failed."
        exit 1
    } 9>"$build/build.lock"
}
