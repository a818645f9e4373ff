#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/store/Record.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// Loads tuning records from the game's JSON resources. They replace the built-in tables, so values can be tuned without
// rebuilding the game.
namespace DataFiles {
using Reader = std::function<Result<>(std::string_view text)>;
void ReadEach(std::string_view folder, std::string_view beginning, const Reader& read);

// Loads every file in the folder whose name starts with `beginning`: one record per file, sorted by path. Broken files
// are skipped with a warning.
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

// Describes a colour or vector as a list of numbers. Components missing at the end keep their value: [1, 0.5, 0.2]
// leaves alpha unchanged.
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
