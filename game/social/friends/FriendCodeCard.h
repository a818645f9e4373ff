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

// The code by which others find the player, and the field for theirs.
class FriendCodeCard final : public Component {
public:
    static FriendCodeCard& Create(RectTransform& frame);
    std::function<void()> Sent; // a request is on its way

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
    bool adding = false; // a request waits for its answer
};
