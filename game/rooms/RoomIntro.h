/*
 * Declares a component that is set up through a static factory, which returns the root of the
 * finished screen; its actions run as coroutines.
 */
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <string_view>

class Image;
class InputField;
class Label;
class MenuPage;
class UiButton;
enum class UiIcon;
// A declaration is enough here, although OpenRoom takes the options by value: only its definition
// and its callers need the complete type.
struct RoomCreateOptions;

// The three ways into a room: create one, enter a friend's code, or find a public one.
class RoomIntro final : public Component {
public:
    static RectTransform& Create(MenuPage& page, RectTransform& frame, Vec2 size);

private:
    void BuildOpen(RectTransform& card);
    void BuildJoin(RectTransform& card);
    void BuildFind(RectTransform& card, MenuPage& page);
    void Refresh();
    void Say(std::string_view key, UiIcon icon);
    void Complain(std::string_view key, UiIcon icon);
    void RefuseCode(std::string_view key);

    void OpenDialog();
    Task<> OpenRoom(RoomCreateOptions options);
    Task<> JoinRoom();

    Ref<MenuPage> page;
    Ref<UiButton> createButton, joinButton, findButton;
    Ref<InputField> code;
    Ref<Label> status;
    Ref<Image> statusIcon;
};
