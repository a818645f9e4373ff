// Caret positions and selections in a laid out text, for both reading directions.
#include "engine/text/ShapedText.h"
#include "engine/text/TextLayout.h"

namespace {
// Index of the last list entry that is not greater than the position.
int IndexAt(const std::vector<int>& starts, int position) {
    // Searches for the first greater entry and steps back one. With starts 0, 1, 3, position 2
    // gives index 1. A position below the first entry gives -1.
    return static_cast<int>(std::upper_bound(starts.begin(), starts.end(), position) - starts.begin()) - 1;
}
} // namespace

// A position inside a character counts as that character's start before the steps are added. The
// clamp then stops at the text's start or end, whose offset is the last entry of Characters.
int TextLayout::Move(int position, int characters) const {
    if (!text) return 0;
    const int last = static_cast<int>(text->Characters.size()) - 1;
    return text->Characters[std::clamp(IndexAt(text->Characters, position) + characters, 0, last)];
}

// Needs at least one cluster. The search leaves out the end marker, so the position at the end of
// the text belongs to the last cluster and index + 1 stays valid.
TextLayout::Place TextLayout::EdgeAt(int position) const {
    const auto after = std::upper_bound(text->Clusters.begin(), text->Clusters.end() - 1, position,
                                        [](int byte, const Cluster& cluster) { return byte < cluster.First; });
    const int index = std::max(0, static_cast<int>(after - text->Clusters.begin()) - 1);
    const Cluster &cluster = text->Clusters[index], &next = text->Clusters[index + 1];
    const Place& place = places[index];
    // The caret may stand between letters that are drawn as one glyph.
    const int before = IndexAt(text->Characters, position) - IndexAt(text->Characters, cluster.First);
    // In a cluster of three letters, the position after the first letter gives a share of 1/3, or
    // 2/3 from the left when the cluster runs from right to left.
    float share = position >= next.First ? 1.0f : static_cast<float>(before) / static_cast<float>(cluster.Letters);
    if (cluster.Level % 2) share = 1 - share;
    return {place.Left + place.Width * share, 0, place.Line};
}

Vec2 TextLayout::CaretAt(int position) const {
    if (lines.empty()) return Vec2(0.0f);
    const LaidLine& last = lines.back();
    // The caret stands after a final line break, or the text is empty.
    if (text->Count() == 0 || (position >= last.First && last.First == static_cast<int>(text->Shown.size())))
        return {last.Left, last.Bottom};
    const Place edge = EdgeAt(position);
    // PlaceLines leaves Line at -1 for clusters that were cut off. Their caret goes to the end of
    // the last line in reading direction.
    if (edge.Line < 0) return {style.RightToLeft ? last.Left : last.Left + last.Width, last.Bottom};
    return {edge.Left, lines[edge.Line].Bottom};
}

// The line is chosen by height alone, so points above the text use the first line and points below
// it the last one.
int TextLayout::PositionAt(Vec2 point) const {
    if (lines.empty() || text->Count() == 0) return 0;
    int line = 0;
    while (line + 1 < static_cast<int>(lines.size()) && point.y < lines[line].Bottom) ++line;
    int nearest = -1;
    float least = 0;
    for (int index = 0; index < text->Count(); ++index) {
        const Place& place = places[index];
        if (place.Line != line) continue;
        // Zero inside the cluster, otherwise the distance to its nearer side. On equal distances
        // the earlier cluster wins.
        const float distance = std::max({0.0f, place.Left - point.x, point.x - place.Left - place.Width});
        if (nearest >= 0 && distance >= least) continue;
        nearest = index;
        least = distance;
    }
    if (nearest < 0) return lines[line].First;
    const Cluster& cluster = text->Clusters[nearest];
    const Place& place = places[nearest];
    float share = place.Width > 0 ? Clamp01((point.x - place.Left) / place.Width) : 0.0f;
    if (cluster.Level % 2) share = 1 - share;
    // Adding 0.5 rounds to the nearest letter edge: a share of 0.4 in three letters gives 1.7, so
    // the caret goes after the first letter.
    const int position = Move(cluster.First, static_cast<int>(share * static_cast<float>(cluster.Letters) + 0.5f));
    // The position after a line's last space already belongs to the next line, so go back by one.
    const bool beyond = line + 1 < static_cast<int>(lines.size()) && position >= lines[line + 1].First;
    return beyond ? Move(position, -1) : position;
}

std::vector<Rect> TextLayout::Selection(int first, int end) const {
    std::vector<Rect> marked;
    for (int line = 0; line < static_cast<int>(lines.size()) && first < end; ++line) {
        // Merging starts here, so that parts on different lines stay separate rectangles.
        const std::size_t before = marked.size();
        for (int index = 0; index < text->Count(); ++index) {
            const int from = std::max(first, text->Clusters[index].First),
                      to = std::min(end, text->Clusters[index + 1].First);
            if (places[index].Line != line || from >= to || places[index].Width == 0) continue;
            float left = EdgeAt(from).Left;
            // At the cluster's end, EdgeAt would answer for the next cluster, which may be on
            // another line or run the other way. So the edge comes from this cluster's own place.
            float right = to == text->Clusters[index + 1].First
                              ? places[index].Left + (text->Clusters[index].Level % 2 ? 0 : places[index].Width)
                              : EdgeAt(to).Left;
            if (left > right) std::swap(left, right);
            // Merge parts of the selection that touch each other.
            const auto touching = std::find_if(marked.begin() + before, marked.end(), [&](const Rect& other) {
                return std::abs(other.XMax() - left) < 0.01f || std::abs(other.X - right) < 0.01f;
            });
            const Rect part{left, lines[line].Bottom, right - left, lines[line].Top - lines[line].Bottom};
            if (touching == marked.end())
                marked.push_back(part);
            else
                *touching = {std::min(touching->X, left), part.Y, touching->Width + part.Width, part.Height};
        }
    }
    return marked;
}
