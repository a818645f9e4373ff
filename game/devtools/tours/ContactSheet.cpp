/*
 * Shrinks pictures to thumbnails of one width and lays them out in a grid on a dark background.
 * Add does the costly scaling at once and keeps just the small copy, so Make merely copies rows
 * and can be called repeatedly without changing the sheet. The first thumbnail sets the height of
 * every grid row.
 */
#include "game/devtools/tours/ContactSheet.h"

#include "engine/base/Math.h"

#include <algorithm>

namespace {
constexpr int Columns = 4, Width = 480, Gap = 8; // pixels

// The average colour of the pixels in a rectangle.
Color32 MeanOf(const Picture& picture, Int2 from, Int2 to) {
    int sum[3]{}, count = 0;
    // The upper bounds are raised so that at least one pixel is read and count can't be zero. A
    // source 240 wide needs this: column 0 of the thumbnail covers 0 to 0.
    for (int y = from.y; y < std::max(to.y, from.y + 1); ++y)
        for (int x = from.x; x < std::max(to.x, from.x + 1); ++x) {
            const Color32 pixel = picture.Pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(picture.Width)
                                                 + static_cast<std::size_t>(x)];
            sum[0] += pixel.R, sum[1] += pixel.G, sum[2] += pixel.B;
            ++count;
        }
    const auto mean = [&](int channel) { return static_cast<std::uint8_t>(sum[channel] / count); };
    return {mean(0), mean(1), mean(2)};
}
} // namespace

void ContactSheet::Add(const Picture& picture) {
    if (picture.Pixels.empty()) return;
    // Keeps the aspect ratio: 1920 x 1080 becomes 480 x 270.
    Picture thumb{Width, Width * picture.Height / picture.Width, {}};
    for (int y = 0; y < thumb.Height; ++y)
        for (int x = 0; x < thumb.Width; ++x)
            thumb.Pixels.push_back(MeanOf(picture, {x * picture.Width / Width, y * picture.Height / thumb.Height},
                                          {(x + 1) * picture.Width / Width, (y + 1) * picture.Height / thumb.Height}));
    thumbs.push_back(std::move(thumb));
}

void ContactSheet::Shorten(std::size_t pictures) {
    if (pictures < thumbs.size()) thumbs.resize(pictures);
}

Picture ContactSheet::Make() const {
    if (thumbs.empty()) return {};
    // Rounds up, so five thumbnails need (5 + 3) / 4 = 2 rows. The last gap is taken off below: 4
    // * 488 - 8 = 1944 pixels across.
    const int rows = (static_cast<int>(thumbs.size()) + Columns - 1) / Columns, height = thumbs.front().Height;
    Picture sheet{Columns * (Width + Gap) - Gap, rows * (height + Gap) - Gap, {}};
    const auto width = static_cast<std::size_t>(sheet.Width);
    sheet.Pixels.assign(width * static_cast<std::size_t>(sheet.Height), Color32(30, 30, 44));
    for (int number = 0; const Picture& thumb : thumbs) {
        // Pixel rows are stored from the bottom up, but the first picture belongs at the top.
        const int left = number % Columns * (Width + Gap), bottom = (rows - 1 - number / Columns) * (height + Gap);
        // A taller thumbnail loses its top rows instead of running into its neighbour; a shorter
        // one leaves background above it.
        for (int y = 0; y < std::min(height, thumb.Height); ++y)
            std::copy_n(thumb.Pixels.begin() + y * Width, Width,
                        sheet.Pixels.begin() + static_cast<std::ptrdiff_t>(bottom + y) * sheet.Width + left);
        ++number;
    }
    return sheet;
}
