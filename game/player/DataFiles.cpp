/*
 * Passes the text of matching resources to a reader, and maps separate floats to one list field
 * and back.
 */
#include "game/player/DataFiles.h"

#include "engine/base/Log.h"
#include "engine/store/Resources.h"

#include <fmt/format.h>

void DataFiles::ReadEach(std::string_view folder, std::string_view beginning, const Reader& read) {
    for (const std::string& path : Resources::List(folder)) {
        // Only the file name is compared; without a slash, rfind() + 1 wraps to 0 and the whole
        // path counts.
        if (!std::string_view(path).substr(path.rfind('/') + 1).starts_with(beginning)) continue;
        const Result<> done = read(Resources::Text(path).value_or(""));
        if (!done) Log::Warning(fmt::format("[Quorbel] {} left out: {}", path, done.Error()));
    }
}

void DataFiles::Describe(RecordFields& field, std::string_view name, std::initializer_list<float*> numbers) {
    std::vector<float> list;
    for (const float* number : numbers) list.push_back(*number);
    field(name, list);
    // The field may have changed the list's length: surplus values are ignored.
    for (std::size_t place = 0; place < std::min(list.size(), numbers.size()); ++place)
        *numbers.begin()[place] = list[place];
}
