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

// A line of the friends page: someone's creature and name, what he is doing, and the buttons for him.
class FriendRowView final : public Component {
public:
    std::string PlayerId;
    std::vector<Ref<UiButton>> Buttons; // what asks the server

    static FriendRowView& Create(RectTransform& parent, const FriendRow& row, std::function<void()> accept,
                                 std::function<void()> remove);
    void SetAsking(bool on); // nothing can be asked meanwhile

    // What friends are doing, here and in other lists.
    static Color PresenceColor(bool isOnline, bool inMatch);
    static std::string_view PresenceKey(bool isOnline, bool inMatch);

    // What all of them have, also those of the last match: the face for the rest, and who stands on it.
    struct Frame {
        RectTransform &Root, &Face;
        NorbleAvatar& Avatar;
        static constexpr float TextStart = 98; // layout units from the face's left edge
    };
    static Frame CreateFrame(RectTransform& parent, bool standsOut, const NorbleFigure& figure);

private:
    void AddState(RectTransform& face, const FriendRow& row);
};
