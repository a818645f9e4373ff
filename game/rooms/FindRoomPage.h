#pragma once

#include "game/menu/MenuPage.h"
#include "game/rooms/KeptSlots.h"

struct PublicRoomInfo;
struct PublicRoomList;

// The menu page that lists other players' public rooms.
class FindRoomPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "FindRoomPage";

    std::string_view TitleKey() const override { return "findroom.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    void Update() override;

    int RowCount() const { return static_cast<int>(rows.Count()); }

private:
    void Build(RectTransform& frame, Vec2 size) override;
    void BuildHead(RectTransform& card);
    RectTransform& AddState(RectTransform& card, std::string_view titleKey, std::string_view textKey);
    void BuildEmpty(RectTransform& card);
    void BuildFailed(RectTransform& card);

    void Reload(); // reloads the room list at once, for the refresh button
    Task<> Load();
    void Show(const PublicRoomList& found);
    RectTransform& AddRow(const PublicRoomInfo& room, std::size_t place);
    Task<> Join(std::string code);

    KeptSlots rows;
    Ref<RectTransform> list, empty, failed, waiting;
    Ref<Label> level, levelHint;
    Ref<UiButton> refresh;
    float timer = 0; // seconds until the room list is reloaded
    bool loading = false, joining = false, loadedOnce = false;
};
