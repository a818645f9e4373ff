#include "game/ui/text/LocalizedText.h"

#include "engine/base/Statics.h"
#include "engine/ui/Label.h"

#include <utility>

namespace {
// All texts that follow the language. Each leaves the list when its label is destroyed, as screens come and go.
std::vector<LocalizedText*> followers;
bool listening = false;
const Statics::Entry reset{&LocalizedText::ResetStatics};
} // namespace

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

void LocalizedText::ApplyLanguage(TextStyle& style) {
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

void LocalizedText::Clear() {
    key.clear();
    args.clear();
    builder = nullptr;
}

void LocalizedText::Refresh() {
    Label* shown = Text();
    if (!shown || (!builder && key.empty())) return;
    const std::string next = builder ? builder() : args.empty() ? Loc::Get(key) : Loc::Format(key, args);
    // The language also decides the letter shapes, so apply it before anyone measures the new text.
    shown->Restyle(ApplyLanguage);
    if (next == shown->Text()) return;
    shown->SetText(next);
    Changed(*shown);
}

void LocalizedText::Enabled() {
    if (!place) { // registered until destroyed, because hidden labels follow the language too
        if (!std::exchange(listening, true)) Loc::LanguageChanged.Add(RefreshAll);
        place = followers.size();
        followers.push_back(this);
    }
    Refresh();
}

void LocalizedText::Destroyed() {
    if (!place || *place >= followers.size() || followers[*place] != this) return;
    followers[*place] = followers.back();
    followers[*place]->place = place;
    followers.pop_back();
}

void LocalizedText::RefreshAll() {
    // Handlers of Changed may create and destroy labels, so iterate over a copy.
    const std::vector<Ref<LocalizedText>> all(followers.begin(), followers.end());
    for (const Ref<LocalizedText>& text : all)
        if (text) text->Refresh();
}

void LocalizedText::ResetStatics() {
    followers.clear();
    listening = false;
}
