/*
 * Implements both directions of RecordFields. A record's Describe names its fields, and the base
 * class calls the virtual functions here for each: Writer passes the values to JsonText, while
 * Reader follows the same calls through a parsed JsonValue and copies what it finds into the
 * record. Reader does not stop the visit at an error. It remembers the first one, enters no more
 * fields, and Record::Read reports it at the end.
 */
#include "engine/store/Record.h"

#include "engine/store/JsonText.h"

#include <cmath>
#include <fmt/format.h>

namespace {
class Writer final : public RecordFields {
public:
    explicit Writer(JsonLayout layout) : RecordFields(false), json(layout) {}
    std::string Take() { return json.Take(); }

private:
    // Returns true for every field, so fields with default values are written too.
    bool EnterField(std::string_view name) override {
        json.NextMember(name);
        return true;
    }
    bool EnterItem(std::size_t) override {
        json.NextItem();
        return true;
    }
    // Nothing to undo, because JsonText tracks the nesting itself.
    void Leave() override {}
    std::size_t OpenList(std::size_t length, std::size_t) override {
        json.Open('[');
        return length;
    }
    void CloseList() override { json.Close(']'); }
    void OpenRecord() override { json.Open('{'); }
    void CloseRecord() override { json.Close('}'); }
    void Flag(bool& flag) override { json.Put(flag); }
    // The range is checked only when reading; the number is written as it is.
    void Whole(std::int64_t& number, std::int64_t, std::int64_t) override { json.Put(number); }
    void Single(float& number) override { json.Put(number); }
    void Double(double& number) override { json.Put(number); }
    void Text(std::string& text) override { json.Put(std::string_view(text)); }

    JsonText json;
};

// Path leads from the root to the value being read. Its steps point into the parsed value and view
// the field names, so both must outlive their use here.
class Reader final : public RecordFields {
public:
    explicit Reader(const JsonValue& root) : RecordFields(true), path{{&root, {}, 0}} {}
    const std::string& Error() const { return error; }

private:
    struct Step {
        const JsonValue* Value;
        std::string_view Field; // name of the field; empty for an item of a list
        std::size_t Index;
    };
    const JsonValue& Here() const { return *path.back().Value; }

    // Stores why the JSON text does not fit the record. Only the first error counts, and nothing more is read after it.
    void Refuse(std::string_view why) {
        if (!error.empty()) return;
        std::string place;
        // Step 0 is the root and has no name. A root, the field "Seats", item 2 and the field
        // "Name" give ".Seats[2].Name", and the leading dot is cut off below.
        for (std::size_t step = 1; step < path.size(); ++step)
            place +=
                path[step].Field.empty() ? fmt::format("[{}]", path[step].Index) : fmt::format(".{}", path[step].Field);
        error = fmt::format("{}: {}", place.empty() ? "the text" : place.substr(place[0] == '.'), why);
    }

    bool EnterField(std::string_view name) override {
        const JsonValue* member = error.empty() ? Here().Find(name) : nullptr;
        // A path step may be added only when the result is true, because the caller skips Leave
        // otherwise.
        if (!member || member->IsNull()) return false;
        path.push_back({member, name, 0});
        return true;
    }
    bool EnterItem(std::size_t index) override {
        const JsonValue& item = Here()[index];
        if (item.IsNull()) return false;
        path.push_back({&item, {}, index});
        return true;
    }
    void Leave() override { path.pop_back(); }
    std::size_t OpenList(std::size_t, std::size_t longest) override {
        if (!Here().IsList()) Refuse("not a list");
        // A fixed array passes its length as the limit, since the base class takes that many items
        // from it. Fewer are fine: with 3 items for an array of 5, the last 2 keep their defaults.
        if (Here().Items().size() > longest) Refuse(fmt::format("more than {} items", longest));
        // After an error, the length 0 keeps the base class from visiting items.
        return error.empty() ? Here().Items().size() : 0;
    }
    void CloseList() override {}
    // Describe runs even after a refusal, but EnterField then returns false for its fields.
    void OpenRecord() override {
        if (!Here().IsObject()) Refuse("not an object");
    }
    void CloseRecord() override {}
    void Flag(bool& flag) override {
        if (!Here().IsBool()) return Refuse("neither true nor false");
        flag = Here().Bool();
    }
    void Whole(std::int64_t& number, std::int64_t lowest, std::int64_t highest) override {
        // Accept 5.0 for 5, because other programs may write it.
        constexpr double Beyond = 9.2e18;      // larger than any 64-bit integer
        const double any = Here().Number(0.5); // if the value is no number, the fallback 0.5 makes the check fail
        if (!Here().IsWhole() && (any != std::trunc(any) || std::abs(any) > Beyond))
            return Refuse("not a whole number");
        const std::int64_t found = Here().Long();
        // The limits come from the field's type or its last enumeration value. For an 8-bit
        // unsigned field, 300 is refused with "not between 0 and 255" instead of being cut to 44.
        if (found < lowest || found > highest) return Refuse(fmt::format("not between {} and {}", lowest, highest));
        number = found;
    }
    void Single(float& number) override {
        if (!Here().IsNumber()) return Refuse("not a number");
        const auto found = static_cast<float>(Here().Number());
        // A number such as 1e300 fits a double but becomes infinite as a float.
        if (!std::isfinite(found)) return Refuse("too large a number");
        number = found;
    }
    void Double(double& number) override {
        if (!Here().IsNumber()) return Refuse("not a number");
        number = Here().Number();
    }
    void Text(std::string& text) override {
        if (!Here().IsText()) return Refuse("not a text");
        text = Here().Text();
    }

    std::vector<Step> path;
    std::string error;
};
} // namespace

std::string Record::Write(const Visitor& visit, JsonLayout layout) {
    Writer writer(layout);
    visit(writer);
    return writer.Take();
}

// On failure, the visited record may already be partly filled, so a caller must discard it, as
// FromJson does.
Result<> Record::Read(std::string_view text, const Visitor& visit) {
    const Result<JsonValue> parsed = Json::Parse(text);
    if (!parsed) return Failure{parsed.Error()};
    Reader reader(*parsed);
    visit(reader);
    if (!reader.Error().empty()) return Failure{reader.Error()};
    return {};
}
