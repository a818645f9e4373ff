/*
 * Splits shaped text into lines and measures them in ems, independent of the font size. Break
 * fills the list of lines, Balance repeats it with narrower widths to even them out, and Shorten
 * cuts a single line afterwards. All of them measure through Advance and Gap, which the layout
 * uses for drawing too, so both must change together.
 */
#include "engine/text/TextLines.h"

float TextLines::Gap(const ShapedText& text, const TextStyle& style, const Cluster& cluster) {
    return cluster.Joined ? 0.0f : style.CharacterSpacing * 0.01f * text.SpanOf(cluster).Scale;
}

float TextLines::Advance(const ShapedText& text, const TextStyle& style, const Cluster& cluster) {
    float advance = cluster.Digit && style.DigitWidth > 0 ? style.DigitWidth : cluster.Advance;
    if (cluster.Space && advance > 0) advance += style.WordSpacing * 0.01f;
    // The gap counts once per letter, so three letters drawn as one get three gaps. Clusters
    // without width get none.
    const float gap = advance > 0 ? Gap(text, style, cluster) * static_cast<float>(cluster.Letters) : 0.0f;
    return advance * text.SpanOf(cluster).Scale + gap;
}

void TextLines::Measure(const ShapedText& text, const TextStyle& style, Line& line) {
    float pen = 0;
    line.Width = 0;
    line.Scale = 0;
    for (int index = line.First; index < line.End; ++index) {
        const Cluster& cluster = text.Clusters[index];
        pen += Advance(text, style, cluster);
        // The width ends at the last letter, without the gap after it, so trailing spaces don't
        // affect fitting or alignment.
        if (!cluster.Space) line.Width = pen - Gap(text, style, cluster);
        line.Joined = line.Joined || cluster.Joined;
        line.Scale = std::max(line.Scale, text.SpanOf(cluster).Scale);
    }
    // An empty line takes the scale of the cluster at its start, possibly the end marker, so it
    // keeps a height.
    if (line.Scale == 0) line.Scale = text.SpanOf(text.Clusters[line.First]).Scale;
}

void TextLines::Break(const ShapedText& text, const TextStyle& style, float width) {
    lines.clear();
    torn = false;
    const auto close = [&](int first, int end) {
        Line& line = lines.emplace_back();
        line.First = first;
        line.End = end;
        Measure(text, style, line);
        torn = torn || (width > 0 && line.Width > width);
    };
    int first = 0, possible = 0;
    float pen = 0;
    for (int index = 0; index < text.Count(); ++index) {
        const Cluster& cluster = text.Clusters[index];
        if (cluster.MustBreak && index > first) {
            close(first, index);
            first = possible = index;
            pen = 0;
        }
        if (cluster.MayBreak) possible = index;
        const float advance = Advance(text, style, cluster);
        // Spaces may stick out. Requiring index > first leaves at least one cluster on each line,
        // so the loop moves on even when nothing fits.
        if (width > 0 && !cluster.Space && index > first && pen + advance - Gap(text, style, cluster) > width) {
            if (possible == first) {
                possible = index;
                torn = true;
            }
            close(first, possible);
            // Goes back to the break; the clusters after it are measured again for the new line.
            first = index = possible;
            pen = Advance(text, style, text.Clusters[index]);
            continue;
        }
        pen += advance;
    }
    close(first, text.Count());
    if (text.Clusters.back().MustBreak) close(text.Count(), text.Count());
}

void TextLines::Balance(const ShapedText& text, const TextStyle& style, float width) {
    const std::size_t count = lines.size();
    if (count < 2 || torn) return;
    float narrow = width / static_cast<float>(count), wide = width;
    while (wide - narrow > 0.25f) {
        const float middle = (narrow + wide) * 0.5f;
        Break(text, style, middle);
        (lines.size() > count || torn ? narrow : wide) = middle;
    }
    // The last trial may have been too narrow, so break again at the width that kept the number of
    // lines.
    Break(text, style, wide);
}

void TextLines::Shorten(const ShapedText& text, const TextStyle& style, Line& line, float width, float dots) {
    float pen = 0;
    int end = line.First;
    for (int index = line.First; index < line.End; ++index) {
        const Cluster& cluster = text.Clusters[index];
        pen += Advance(text, style, cluster);
        if (cluster.Space) continue;
        if (pen - Gap(text, style, cluster) + dots > width) break;
        end = index + 1;
    }
    // If nothing fits, the line is left with the dots alone. Measure resets the width, so the dots
    // are added after it.
    line.End = end;
    Measure(text, style, line);
    line.Dots = dots;
    line.Width += dots;
}

float TextLines::Widest() const {
    float widest = 0;
    for (const Line& line : lines) widest = std::max(widest, line.Width);
    return widest;
}
