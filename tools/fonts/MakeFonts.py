"""Makes the game's fonts from font packages: one file for each face listed in faces.txt.

    MakeFonts.py <folder with faces.txt and the package lock> <cache folder> <output folder>

Packages contain each font as many small files, one for each alphabet. Downloads and finished fonts are kept in the
cache folder, so that other builds are faster and don't need the network.
"""

import concurrent.futures
import hashlib
import logging
import pathlib
import re
import shutil
import subprocess
import sys
import tempfile
import unicodedata

from fontTools import subset
from fontTools.merge import Merger, Options
from fontTools.ttLib import TTFont
from fontTools.varLib import instancer

from ComposeLetters import compose_letters

# Tables for hinting and for vertical text, which the game never uses.
UNUSED_TABLES = ["cvt ", "fpgm", "prep", "gasp", "hdmx", "STAT", "vhea", "vmtx", "VORG", "BASE", "DSIG", "MATH"]


# Font features that join letters, place accents and adjust distances. Optional letter forms are left out.
FEATURES = ["ccmp", "locl", "isol", "init", "medi", "fina", "rlig", "liga", "calt", "curs", "mark", "mkmk", "kern"]


def digest(*files):
    together = hashlib.sha256()
    for file in files:
        together.update(file.read_bytes())
    return together.hexdigest()[:16]


def kept(folder, make):
    """Returns the folder. A missing one is made under another name first, so that other builds never see half of it."""
    if not folder.exists():
        folder.parent.mkdir(parents=True, exist_ok=True)
        with tempfile.TemporaryDirectory(dir=folder.parent) as unfinished:
            made = pathlib.Path(unfinished) / "made"
            made.mkdir()
            make(made)
            try:
                made.rename(folder)
            except OSError:  # another build was faster
                if not folder.exists():
                    raise
    return folder


def fetch(source, folder):
    for name in ["package.json", "package-lock.json"]:
        shutil.copy(source / name, folder)
    if not shutil.which("npm"):
        sys.exit("Fetching the fonts needs npm (once they are here, building does not)")
    print("Fetching fonts", flush=True)
    result = subprocess.run(["npm", "ci", "--ignore-scripts", "--no-audit", "--no-fund"], cwd=folder,
                            stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True)
    if result.returncode != 0:
        sys.exit("The fonts could not be fetched (once they are, building needs no network):\n" + result.stdout)


def slices(package, weight):
    """The files of a font: whole alphabets first, then the numbered files with the remaining letters."""
    found = []
    for style in [weight, "wght"]:
        for file in package.glob(f"files/*-{style}-normal.woff2"):
            alphabet = file.name.removeprefix(package.name + "-").removesuffix(f"-{style}-normal.woff2")
            order = (2, int(alphabet)) if alphabet.isdigit() else (0 if alphabet == "latin" else 1, alphabet)
            found.append((order, file))
    return [file for order, file in sorted(found)]


def is_text(code):
    """False for symbols and for rare letters above U+FFFF, which players' names cannot contain."""
    return code <= 0xFFFF and unicodedata.category(chr(code)) not in ("So", "Sm", "No", "Nl")


def prepare(file, letters, weight, part):
    font = TTFont(file, recalcBBoxes=False)
    options = subset.Options(layout_features=FEATURES, hinting=False, notdef_outline=False, drop_tables=UNUSED_TABLES)
    cutter = subset.Subsetter(options)
    cutter.populate(unicodes=letters)
    cutter.subset(font)
    if "fvar" in font:
        instancer.instantiateVariableFont(font, {"wght": float(weight)}, inplace=True)
    font.flavor = None
    font.save(part)


def make_face(files, weight, is_wanted, folder):
    """Merges the wanted letters of a font's files into one font."""
    seen, parts = set(), []
    with concurrent.futures.ProcessPoolExecutor() as pool:
        work = []
        for file in files:
            letters = {code for code in TTFont(file).getBestCmap() if is_wanted(code)} - seen
            if letters:
                seen |= letters
                parts.append(str(folder / f"part{len(parts)}"))
                work.append(pool.submit(prepare, file, letters, weight, parts[-1]))
        for part in work:
            part.result()
    font = Merger(options=Options(drop_tables=UNUSED_TABLES)).merge(parts)
    font.recalcBBoxes = False  # the boxes are known already, and calculating them is slow
    for part in parts:
        pathlib.Path(part).unlink()
    return font


def rename(font, name):
    """Renames a font: licences may forbid changed fonts to keep their original name."""
    for record in font["name"].names:
        if record.nameID in (1, 3, 4, 6, 16):  # family, identifier, full, PostScript, typographic family
            record.string = name


def make_faces(source, packages, folder):
    above = set()
    (folder / "Licences").mkdir()
    for line in (source / "faces.txt").read_text().splitlines():
        if not re.match("face ", line):
            continue
        name, package, weight, *wishes = line.split()[1:]
        print("Cutting", name, flush=True)
        home = packages / "node_modules" / package
        files = slices(home, weight)
        if not files:
            sys.exit(f"{package} has no files of weight {weight}")
        is_rest = "rest" in wishes
        font = make_face(files, weight, lambda code: not is_rest or code not in above and is_text(code), folder)
        if "compose" in wishes:
            compose_letters(font)
        rename(font, name)
        above |= set(font.getBestCmap())
        font.save(folder / f"{name}.ttf")
        shutil.copy(home / "LICENSE", folder / "Licences" / f"{name}.txt")


def main():
    source, cache, output = map(pathlib.Path, sys.argv[1:])
    logging.getLogger("fontTools").setLevel(logging.ERROR)
    lock, scripts = source / "package-lock.json", sorted(pathlib.Path(__file__).parent.glob("*.py"))
    made = cache / ("faces-" + digest(lock, source / "faces.txt", *scripts))
    if not made.exists():
        packages = kept(cache / ("packages-" + digest(lock)), lambda folder: fetch(source, folder))
        kept(made, lambda folder: make_faces(source, packages, folder))
    shutil.copytree(made, output, dirs_exist_ok=True)


if __name__ == "__main__":
    main()
