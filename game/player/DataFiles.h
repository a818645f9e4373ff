#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/store/Record.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// Records that ship as JSON files and take the place of the built-in tables, so that values can be tuned
// without building the game.
namespace DataFiles {
using Reader = std::function<Result<>(std::string_view text)>;
void ReadEach(std::string_view folder, std::string_view beginning, const Reader& read);

// One record a file, in the order of the files' names, which begin as given. A broken file is left out, with a
// warning.
template <class T> std::vector<T> Load(std::string_view folder, std::string_view beginning = {}) {
    std::vector<T> found;
    ReadEach(folder, beginning, [&](std::string_view text) -> Result<> {
        Result<T> record = Record::FromJson<T>(text);
        if (!record) return Failure{record.Error()};
        found.push_back(*std::move(record));
        return {};
    });
    return found;
}

// As lists of numbers; what is missing at the end keeps its value: [1, 0.5, 0.2] leaves alpha as it is.
void Describe(RecordFields& field, std::string_view name, std::initializer_list<float*> numbers);
inline void Describe(RecordFields& field, std::string_view name, Color& color) {
    Describe(field, name, {&color.R, &color.G, &color.B, &color.A});
}
inline void Describe(RecordFields& field, std::string_view name, Vec3& vector) {
    Describe(field, name, {&vector.x, &vector.y, &vector.z});
}
inline void Describe(RecordFields& field, std::string_view name, Vec2& vector) {
    Describe(field, name, {&vector.x, &vector.y});
}
} // namespace DataFiles
