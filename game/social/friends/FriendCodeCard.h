#pragma once

#include "engine/base/Color.h"
#include "engine/base/Task.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <string_view>
#include <vector>

class Image;
class InputField;
class Label;
class UiButton;
enum class FriendAddResult;
enum class UiIcon;

// Shows the player's own friend code, and a field to add a friend by theirs.
class FriendCodeCard final : public Component {
public:
    static FriendCodeCard& Create(RectTransform& frame);
    std::function<void()> Sent; // called when a friend request was sent

private:
    void BuildCode(RectTransform& card);
    void BuildField(RectTransform& card);
    void BuildNote(RectTransform& card);
    void RefreshOnline();
    void SetStatus(std::string_view key, UiIcon icon, Color color);
    Task<> Submit();
    void ShowResult(FriendAddResult result);

    Ref<Label> code, status, noteTitle, noteText;
    Ref<Image> statusIcon, noteIcon;
    Ref<InputField> field;
    Ref<UiButton> add, copy;
    bool adding = false; // true while a request waits for the server's answer
};
