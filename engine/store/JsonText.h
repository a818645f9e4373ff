#pragma once

#include "engine/store/Json.h"

// Builds a JSON text piece by piece.
class JsonText {
public:
    explicit JsonText(JsonLayout chosen) : layout(chosen) {}

    void Open(char bracket);
    void Close(char bracket);
    void NextItem(); // must be called before each item of a list
    void NextMember(std::string_view key);

    void Put(std::monostate) { text += "null"; }
    void Put(bool flag) { text += flag ? "true" : "false"; }
    void Put(std::int64_t number);
    void Put(float number);
    void Put(double number);
    void Put(std::string_view words);
    void Put(const JsonValue::List& items);
    void Put(const JsonValue::Object& members);
    void PutValue(const JsonValue& value);

    std::string Take() { return std::move(text); }

private:
    void NewLine();

    std::string text;
    JsonLayout layout;
    std::size_t depth = 0;
    bool isFirst = true;
};
