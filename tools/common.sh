# What ./run and ./test share: the packages that are needed, and a private database server.

# Qt's loader of dialog forms can't be found without the OpenGL headers, which Debian only recommends.
packages="clang-19 cmake ninja-build ccache lld pkg-config qt6-base-dev qt6-tools-dev libqt6opengl6-dev qtkeychain-qt6-dev
  qt6-base-private-dev libsodium-dev libtinyxml-dev unixodbc-dev odbc-mariadb mariadb-server-core mariadb-client
  fonts-liberation"  # no server that starts with the machine

# Debian 13 has the narrow font in a separate package.
[ "$(. /etc/os-release 2>/dev/null && echo "${VERSION_ID:-}")" = 12 ] || packages+=" fonts-liberation-sans-narrow"

say() { printf '%s\n' "$*" >&2; }
die() { say "$*"; exit 1; }

# need PACKAGE...: installs those that are missing, after naming them.
need() {
  local missing=() package known  # includes what others provide: Debian 13 has fewer packages
  known=$(dpkg-query -W -f='${db:Status-Status} ${Package}, ${Provides},\n' "$@" 2>/dev/null |
    sed -n 's/^installed / /p' | sed 's/ ([^)]*)//g')
  for package in "$@"; do
    [[ $known == *" $package,"* ]] || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  command -v apt-get >/dev/null || die "These packages of Debian 12 or 13, or what your system calls them, are needed: ${missing[*]}"
  local as_root=()
  if [ "$(id -u)" -ne 0 ]; then
    command -v sudo >/dev/null || die "Please have an administrator run: apt-get install ${missing[*]}"
    as_root=(sudo)
  fi
  say "Installing packages that are missing: ${missing[*]}"
  { "${as_root[@]}" apt-get -qq update &&
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -qq install -y --no-install-recommends "${missing[@]}"; } >&2 ||
    die "The packages could not be installed. Is there a network connection, and space on the disk?"
}

# build FOLDER TARGET CMAKE-OPTION...
build() {
  local folder=$1 target=$2; shift 2
  mkdir -p "$folder" || die "Can't write to $folder."
  [ "$(df -Pk "$folder" | awk 'NR == 2 { print $4 }')" -gt 1500000 ] || die "Building needs 1.5 GB of free disk space in $folder."
  { [ -f "$folder/build.ninja" ] || cmake -S "$top" -B "$folder" -G Ninja "$@" >"$folder/configure.log" 2>&1; } ||
    { cat "$folder/configure.log" >&2; rm -f "$folder/build.ninja"; die "The build could not be set up (see above)."; }
  cmake --build "$folder" --target "$target" >&2 || die "The program could not be built (see above)."
}

# server_start FOLDER OPTION...: starts our own server on FOLDER/socket, without a network port. Its data are in
# FOLDER/data. It never touches a server that is already running.
server_start() {
  local folder=$1 mariadbd; shift
  socket=$folder/socket
  [ ${#socket} -le 100 ] || die "The path of $socket is too long for a socket. Choose a shorter folder."
  mariadbd=$(PATH=$PATH:/usr/sbin command -v mariadbd) || die "The database server mariadbd is missing (package mariadb-server)."
  # A server that starts deletes all temporary tables that it finds, even another server's.
  local options=(--no-defaults --datadir="$folder/data" --tmpdir="$folder" --user="$(id -un)" --lower-case-table-names=1)
  if [ ! -d "$folder/data/mysql" ]; then
    mkdir -p "$folder" && rm -rf "$folder/data" && mariadb-install-db "${options[@]}" --auth-root-authentication-method=normal \
      --skip-test-db >"$folder/server.log" 2>&1 || { tail -n 20 "$folder/server.log" >&2; die "The database server could not be set up in $folder."; }
  fi
  # Stops a server left running when its program was killed.
  mariadb-admin --no-defaults --socket="$socket" --user=root shutdown >/dev/null 2>&1
  "$mariadbd" "${options[@]}" --socket="$socket" --pid-file="$folder/pid" --skip-networking --character-set-server=latin1 \
    --max-allowed-packet=64M --sql-mode=STRICT_TRANS_TABLES,NO_ENGINE_SUBSTITUTION "$@" >>"$folder/server.log" 2>&1 &
  server=$!
  local tries=0
  until mariadb-admin --no-defaults --socket="$socket" --user=root ping >/dev/null 2>&1; do
    kill -0 "$server" 2>/dev/null && [ $((tries += 1)) -lt 600 ] ||
      { tail -n 20 "$folder/server.log" >&2; die "The database server in $folder did not start (see above)."; }
    sleep 0.05
  done
}

server_stop() {
  [ -n "${server:-}" ] && kill "$server" 2>/dev/null && wait "$server" 2>/dev/null
  server=
}

odbc_driver() { find /usr/lib -name libmaodbc.so 2>/dev/null | head -n 1; }
