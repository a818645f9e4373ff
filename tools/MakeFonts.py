"""Cuts the game's faces from their packages: one file for each face of a list.

    MakeFonts.py <folder with faces.txt and the package lock> <cache folder> <output folder>

Packages bring every face in many small files, one for each alphabet. What was fetched and cut is
kept in the cache folder, so that other builds need neither the network nor the time.
"""

import hashlib
import logging
import pathlib
import re
import shutil
import subprocess
import sys
import tempfile

from fontTools.merge import Merger, Options
from fontTools.ttLib import TTFont

# Tables for hinting and for vertical text, which the game never uses.
UNUSED_TABLES = ["cvt ", "fpgm", "prep", "gasp", "hdmx", "STAT", "vhea", "vmtx", "DSIG"]


def digest(*files):
    together = hashlib.sha256()
    for file in files:
        together.update(file.read_bytes())
    return together.hexdigest()[:16]


def kept(folder, make):
    """The folder, made under another name first: whoever else builds sees all of it or nothing."""
    if not folder.exists():
        folder.parent.mkdir(parents=True, exist_ok=True)
        with tempfile.TemporaryDirectory(dir=folder.parent) as unfinished:
            make(pathlib.Path(unfinished))
            try:
                pathlib.Path(unfinished).rename(folder)
                pathlib.Path(unfinished).mkdir()
            except OSError:  # another build was faster
                if not folder.exists():
                    raise
        folder.chmod(0o755)
    return folder


def fetch(source, folder):
    for name in ["package.json", "package-lock.json"]:
        shutil.copy(source / name, folder)
    print("Fetching fonts", flush=True)
    result = subprocess.run(
        ["npm", "ci", "--ignore-scripts", "--no-audit", "--no-fund", "--omit-lockfile-registry-resolved"],
        cwd=folder, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True)
    if result.returncode != 0:
        sys.exit("The fonts could not be fetched (once they are, building needs no network):\n" + result.stdout)


def subsets(package, weight):
    """A face's files: whole alphabets first, then the numbered slices with what is left."""
    found = []
    for file in package.glob(f"files/*-{weight}-normal.woff"):
        alphabet = re.sub(f"-{weight}-normal.woff$", "", file.name.removeprefix(package.name + "-"))
        order = (2, int(alphabet)) if alphabet.isdigit() else (0 if alphabet == "latin" else 1, alphabet)
        found.append((order, file))
    return [file for order, file in sorted(found)]


def merge(files):
    letters, needed = set(), []
    for file in files:
        more = set(TTFont(file, lazy=True).getBestCmap()) - letters
        if more:
            needed.append(str(file))
            letters |= more
    font = Merger(options=Options(drop_tables=UNUSED_TABLES)).merge(needed)
    font.flavor = None
    return font


def make_faces(source, packages, folder):
    for line in (source / "faces.txt").read_text().splitlines():
        words = line.split()
        if not words or words[0] != "face":
            continue
        name, package, weight = words[1:4]
        print("Cutting", name, flush=True)
        files = subsets(packages / "node_modules" / package, weight)
        if not files:
            sys.exit(f"{package} has no files of weight {weight}")
        merge(files).save(folder / f"{name}.ttf")
        shutil.copy(packages / "node_modules" / package / "LICENSE", folder / f"{name}.license.txt")


def main():
    source, cache, output = map(pathlib.Path, sys.argv[1:])
    logging.getLogger("fontTools").setLevel(logging.ERROR)
    lock, faces = source / "package-lock.json", source / "faces.txt"
    made = cache / ("faces-" + digest(lock, faces, pathlib.Path(__file__)))
    if not made.exists():
        packages = kept(cache / ("packages-" + digest(lock)), lambda folder: fetch(source, folder))
        kept(made, lambda folder: make_faces(source, packages, folder))
    output.mkdir(parents=True, exist_ok=True)
    for file in made.iterdir():
        shutil.copy(file, output)


main()
