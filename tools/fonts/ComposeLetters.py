"""Builds the accented letters that a headline font lacks from its own letters and accents."""

import math
import unicodedata

from fontTools.pens.boundsPen import BoundsPen
from fontTools.pens.recordingPen import DecomposingRecordingPen
from fontTools.pens.reverseContourPen import ReverseContourPen
from fontTools.pens.transformPen import TransformPen
from fontTools.pens.ttGlyphPen import TTGlyphPen

# In font units, for a font with 1000 units per em and capitals 700 units high.
CAPITAL_LIFT = 205      # how much higher accents sit on capitals and tall letters
DOT_LIFT = 545          # raises a full stop to a dot above small letters
ARC_MIDDLE = (0, 645)   # centre of the breve, an accent that is drawn from scratch
ARC_RADIUS, ARC_SQUASH, ARC_THICKNESS = 104, 0.85, 74
BAR_BOTTOM, BAR_HEIGHT, BAR_WIDTH = 565, 88, 300
COMMA_SCALE, COMMA_DROP = 0.72, -150

MARKS = {
    0x300: "grave", 0x301: "acute", 0x302: "circumflex", 0x303: "tilde", 0x304: "bar", 0x306: "arc",
    0x307: "dot", 0x308: "dieresis", 0x30A: "ring", 0x30B: "acute acute", 0x30C: "caron",
    0x326: "comma", 0x327: "cedilla", 0x328: "hook",
}


class Composer:
    def __init__(self, font):
        self.font, self.letters, self.glyphs = font, font.getBestCmap(), font.getGlyphSet()

    def box(self, name):
        pen = BoundsPen(self.glyphs)
        self.glyphs[name].draw(pen)
        return pen.bounds

    def place(self, pen, name, across=0, up=0, scale=1, mirrored=False):
        """Draws a glyph, centred horizontally at `across`."""
        left, _, right, _ = self.box(name)
        recording = DecomposingRecordingPen(self.glyphs)
        self.glyphs[name].draw(ReverseContourPen(recording) if mirrored else recording)
        wide = -scale if mirrored else scale
        recording.replay(TransformPen(pen, (wide, 0, 0, scale, across - wide * (left + right) / 2, up)))

    def arc(self, pen, across, up):
        """The lower half of a ring, with round ends."""
        def around(x, y, radius, start, end, steps):
            half = math.radians((end - start) / steps / 2)
            for step in range(steps):
                angle = math.radians(start) + half * (2 * step + 1)
                far = radius / math.cos(half)  # where the tangents meet
                yield (round(across + x + far * math.cos(angle)), round(up + (y + far * math.sin(angle)) * ARC_SQUASH))
        half = ARC_THICKNESS / 2
        middle = ARC_MIDDLE[1] / ARC_SQUASH
        points = [
            *around(0, middle, ARC_RADIUS - half, 180, 360, 6),
            *around(ARC_RADIUS, middle, half, 180, 0, 4),
            *around(0, middle, ARC_RADIUS + half, 360, 180, 6),
            *around(-ARC_RADIUS, middle, half, 180, 0, 4),
        ]
        pen.qCurveTo(*points, None)
        pen.closePath()

    def bar(self, pen, across, up):
        left, right = across - BAR_WIDTH / 2, across + BAR_WIDTH / 2
        bottom, top, cut = up + BAR_BOTTOM, up + BAR_BOTTOM + BAR_HEIGHT, BAR_HEIGHT / 4
        pen.moveTo((left, bottom + cut))
        for point in [(left, top - cut), (left + cut, top), (right - cut, top), (right, top - cut),
                      (right, bottom + cut), (right - cut, bottom), (left + cut, bottom)]:
            pen.lineTo(point)
        pen.closePath()

    def mark(self, pen, kind, base, tall):
        left, _, right, _ = self.box(base)
        middle, up = (left + right) / 2, CAPITAL_LIFT if tall and kind != "cedilla" else 0
        character = {"grave": 0x60, "acute": 0xB4, "circumflex": 0x2C6, "tilde": 0x2DC, "dieresis": 0xA8,
                     "ring": 0x2DA, "caron": 0x2C7, "cedilla": 0xB8, "comma": ord(","), "hook": 0xB8, "dot": ord(".")}
        glyph = self.letters.get(character.get(kind.split()[0]))
        if kind == "arc":
            self.arc(pen, middle, up)
        elif kind == "bar":
            self.bar(pen, middle, up)
        elif kind == "dot":
            self.place(pen, glyph, middle, DOT_LIFT + up)
        elif kind == "comma":
            self.place(pen, glyph, middle, COMMA_DROP, COMMA_SCALE)
        elif kind == "hook":
            self.place(pen, glyph, right - 90, 0, mirrored=True)
        elif kind == "acute acute":
            self.place(pen, glyph, middle - 75, up)
            self.place(pen, glyph, middle + 95, up)
        else:
            self.place(pen, glyph, middle, up)

    def compose(self, code, base_code, mark_code):
        base, kind = self.letters[base_code], MARKS[mark_code]
        tall = chr(base_code).isupper() or chr(base_code) in "bdfhkl"
        pen, advance = TTGlyphPen(None), self.font["hmtx"][base][0]
        if kind == "caron" and chr(base_code) in "dltL":  # written as an apostrophe behind the letter
            quote = self.letters[0x2019]
            left, _, right, _ = self.box(quote)
            self.glyphs[base].draw(pen)
            self.place(pen, quote, advance + (right - left) * 0.3, 35, 0.8)
            advance += round((right - left) * 0.65)
        elif kind == "cedilla" and chr(base_code) in "GKLNRgklnr":  # written as a comma
            self.glyphs[base].draw(pen)
            if chr(base_code) == "g":
                self.place(pen, self.letters[0x2018], sum(self.box(base)[::2]) / 2, 105, 0.85)
            else:
                self.mark(pen, "comma", base, tall)
        else:
            above = mark_code not in (0x326, 0x327, 0x328)
            dotless = self.letters[0x131] if chr(base_code) == "i" and above else base
            self.glyphs[dotless].draw(pen)
            self.mark(pen, kind, dotless, tall)
        return pen.glyph(), advance


def compose_letters(font):
    """Adds all missing Latin letters with a single accent to a font."""
    composer, made = Composer(font), {}
    for code in [*range(0xC0, 0x180), *range(0x218, 0x21C), 0x1E9E]:
        parts = unicodedata.decomposition(chr(code)).split()
        if code in composer.letters or len(parts) != 2 or parts[0].startswith("<"):
            continue
        base, mark = (int(part, 16) for part in parts)
        if base in composer.letters and mark in MARKS:
            made[code] = composer.compose(code, base, mark)
    for code, (glyph, advance) in made.items():
        name = f"uni{code:04X}"
        font.setGlyphOrder(font.getGlyphOrder() + [name])
        font["glyf"].glyphs[name] = glyph
        glyph.recalcBounds(font["glyf"])
        font["hmtx"].metrics[name] = (advance, getattr(glyph, "xMin", 0))
        for table in font["cmap"].tables:
            if table.isUnicode():
                table.cmap[code] = name
    font["glyf"].glyphOrder = font.getGlyphOrder()
