/*
 * Keeps a label's text in step with the current language, from either a text key with arguments or
 * a builder function. Bind finds or adds the component on the label's object, so binding again
 * replaces the earlier source. Both setters and every language change end in Refresh, which
 * updates style and text.
 */
#include "game/ui/LocalizedText.h"

#include "engine/ui/Label.h"

#include <utility>

LocalizedText& LocalizedText::Of(Label& label) { return label.Object().GetOrAdd<LocalizedText>(); }

LocalizedText& LocalizedText::Bind(Label& label, std::string_view key, std::vector<LocArg> args) {
    LocalizedText& bound = Of(label);
    bound.Set(key, std::move(args));
    return bound;
}

LocalizedText& LocalizedText::Bind(Label& label, Builder build) {
    LocalizedText& bound = Of(label);
    bound.SetBuilder(std::move(build));
    return bound;
}

void LocalizedText::Speak(TextStyle& style) {
    const LanguageInfo* language = Loc::Current();
    style.RightToLeft = language && language->RightToLeft;
    if (!language)
        style.Language.clear();
    else if (style.Language != language->Code)
        style.Language = language->Code;
}

Label* LocalizedText::Text() const {
    if (!label) label = Object().Get<Label>();
    return label.Get();
}

void LocalizedText::Set(std::string_view newKey, std::vector<LocArg> newArgs) {
    // Refresh prefers a builder to the key, so an old one would hide the new key.
    builder = nullptr;
    key = newKey;
    args = std::move(newArgs);
    Refresh();
}

void LocalizedText::SetBuilder(Builder build) {
    Clear();
    builder = std::move(build);
    Refresh();
}

// Leaves the shown text as it is. Without a key or builder, Refresh returns early and the label no
// longer follows the language.
void LocalizedText::Clear() {
    key.clear();
    args.clear();
    builder = nullptr;
}

void LocalizedText::Refresh() {
    Label* shown = Text();
    if (!shown || (!builder && key.empty())) return;
    const std::string next = builder ? builder() : args.empty() ? Loc::Get(key) : Loc::Format(key, args);
    // The language picks the shapes of letters too, so it comes before anyone measures the new text.
    shown->Restyle(Speak);
    // The style is already updated here, so a text that reads the same in both languages still
    // gets its new letter shapes.
    if (next == shown->Text()) return;
    shown->SetText(next);
    Changed(*shown);
}

void LocalizedText::Enabled() {
    // For its whole life: a hidden label follows too.
    if (!std::exchange(subscribed, true)) Loc::LanguageChanged.Add(this, [this] { Refresh(); });
    Refresh();
}
