#include "engine/base/Task.h"
#include "game/menu/NorbleAvatar.h"
#include "game/online/PlayerSafety.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>
#include <optional>
#include <vector>

namespace {
constexpr struct {
    ReportReason Reason;
    const char* Key;
    UiIcon Icon;
} Reasons[] = {{ReportReason::Name, "safety.reason_name", UiIcon::Edit},
               {ReportReason::Cheating, "safety.reason_cheating", UiIcon::Bolt},
               {ReportReason::Other, "safety.reason_other", UiIcon::Info}};

// State of the report popup. A report can be sent only after a reason was chosen.
class ReportChoice final : public Component {
public:
    std::vector<Ref<UiButton>> Buttons; // a button for each reason, in the same order
    Ref<UiButton> SendButton;
    std::optional<std::size_t> Chosen;

    void Choose(std::size_t reason) {
        constexpr float Radius = 30;
        Chosen = reason;
        for (std::size_t index = 0; index < Buttons.size(); ++index)
            Buttons[index]->SetStyle(index == reason ? UiArt::Gold : UiArt::Navy, Radius);
        SendButton->SetInteractable(!isSending);
    }
    void SetSending(bool on) {
        isSending = on;
        SendButton->SetInteractable(!on);
    }

private:
    bool isSending = false; // true while a report is being sent: choosing another reason must not allow a second one
};

// Sends the report. Runs independently of the popup, so that the player learns the result even after closing it.
Task<> Send(Ref<UiPopup> popup, Ref<ReportChoice> choice, MetPlayer player, ReportReason reason) {
    choice->SetSending(true);
    if (co_await PlayerSafety::ReportAsync(player.PlayerId, player.Name, reason, player.Where)) {
        UiToasts::ShowKey("safety.report_sent", ToastKind::Success);
        if (popup) popup->Close();
    } else {
        UiToasts::ShowKey("safety.report_failed", ToastKind::Error);
        if (choice) choice->SetSending(false);
    }
}
} // namespace

UiPopup& PlayerSafetyPopups::OpenReport(const MetPlayer& player) {
    constexpr Vec2 Size{540, 70};
    // Position of the first reason's button and distance between buttons, in layout units.
    constexpr float First = 52, Step = 82;
    UiPopup& popup = UiPopup::Open("Report", "safety.report_title", UiArt::CardStyle, {680, 500}, 96);
    ReportChoice& choice = popup.Object().Add<ReportChoice>();
    AddFace(popup.Body(), player, Ui::At(Ui::TopLeft, {36, 14}, Vec2(60)));
    Label& about = Ui::CreateLabel("Name", popup.Body(), {}, {UiTheme::BodyOnDark(), 25, Ui::LeftOfCenter, 0.7f},
                                   Ui::At(Ui::TopLeft, {112, 2}, {480, 38}));
    about.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    LocalizedText::Bind(about, "safety.report_about", {player.Name});
    for (std::size_t index = 0; index < std::size(Reasons); ++index) {
        UiButton& button = Ui::CreateButton(fmt::format("Reason{}", index), popup.Body(),
                                            {Reasons[index].Key, UiArt::Navy, Reasons[index].Icon},
                                            Ui::At(Ui::Top, {0, -First - Step * static_cast<float>(index)}, Size));
        Ui::SetFontSize(*button.Label, 30, 0.6f);
        button.Clicked = [&choice, index] { choice.Choose(index); };
        choice.Buttons.emplace_back(button);
    }
    choice.SendButton =
        popup
            .AddFooterButtons(
                {{"common.cancel", UiArt::White, {}},
                 {"safety.send", UiArt::Green,
                  [&choice, &popup, player] { Send(popup, choice, player, Reasons[*choice.Chosen].Reason).Detach(); },
                  false, UiIcon::Check}})
            .back();
    choice.SendButton->SetInteractable(false);
    return popup;
}
