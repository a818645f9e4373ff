#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class NorbleAvatar;
class UiButton;
struct FriendRow;
struct NorbleFigure;

// A row of the friends page: a player's creature, name and online state, and the buttons for friends and requests.
class FriendRowView final : public Component {
public:
    std::string PlayerId;
    std::vector<Ref<UiButton>> Buttons; // the row's buttons that send a request to the server

    static FriendRowView& Create(RectTransform& parent, const FriendRow& row, std::function<void()> accept,
                                 std::function<void()> remove);
    void SetAsking(bool on); // disables the buttons while a request is running

    // Colour and text for a friend's online state, also used by other lists.
    static Color PresenceColor(bool isOnline, bool inMatch);
    static std::string_view PresenceKey(bool isOnline, bool inMatch);

    // The parts that all rows share, including those for recent players: the background and the creature. Other widgets
    // go on Face.
    struct Frame {
        RectTransform &Root, &Face;
        NorbleAvatar& Avatar;
        static constexpr float TextStart = 98; // where the texts begin, in layout units from the row's left edge
    };
    static Frame CreateFrame(RectTransform& parent, bool standsOut, const NorbleFigure& figure);

private:
    void AddState(RectTransform& face, const FriendRow& row);
};
