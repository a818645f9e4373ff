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

// Keeps a label's text in the player's language: a label is bound to a key, or to a function that writes its text.
class LocalizedText final : public Component {
public:
    using Builder = std::function<std::string()>;

    static LocalizedText& Bind(Label& label, std::string_view key, std::vector<LocArg> args = {});
    static LocalizedText& Bind(Label& label, Builder build);
    static LocalizedText& Of(Label& label); // the one it has, or a new one
    // The direction of the player's language, and its shapes of letters.
    static void Speak(TextStyle& style);

    void Set(std::string_view newKey, std::vector<LocArg> newArgs = {});
    void SetBuilder(Builder build);
    void Clear(); // the label keeps what it shows
    void Refresh();

    const std::string& Key() const { return key; }
    Label* Text() const;
    Event<Label&> Changed; // the shown text became another one

    void Enabled() override;
    void Destroyed() override;
    static void ResetStatics();

private:
    static void RefreshAll();

    std::string key;
    std::vector<LocArg> args;
    Builder builder;
    mutable Ref<Label> label;
    std::optional<std::size_t> place; // among all that follow the language
};
