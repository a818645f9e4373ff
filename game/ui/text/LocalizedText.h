#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Label;
struct TextStyle;

// Keeps a label's text in the player's language. The label is bound to a text key, or to a function that writes it.
class LocalizedText final : public Component {
public:
    using Builder = std::function<std::string()>;

    static LocalizedText& Bind(Label& label, std::string_view key, std::vector<LocArg> args = {});
    static LocalizedText& Bind(Label& label, Builder build);
    static LocalizedText& Of(Label& label); // the component that translates a label, added if missing
    // Sets the text direction and letter shapes of the player's language.
    static void ApplyLanguage(TextStyle& style);

    void Set(std::string_view newKey, std::vector<LocArg> newArgs = {});
    void SetBuilder(Builder build);
    void Clear(); // stops updating the label, which keeps its text
    void Refresh();

    const std::string& Key() const { return key; }
    Label* Text() const;
    Event<Label&> Changed; // raised when the label shows a new text

    void Enabled() override;
    void Destroyed() override;
    static void ResetStatics();

private:
    static void RefreshAll();

    std::string key;
    std::vector<LocArg> args;
    Builder builder;
    mutable Ref<Label> label;
    std::optional<std::size_t> place; // index in the list of all texts that follow the language
};
