#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/effects/UiAnim.h"

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class CanvasGroup;
class Image;
class Label;
class RectTransform;
class UiBadge;
struct UiPlace;

// A row of pills with a golden thumb on the chosen one. Tabs are as wide as their contents need; when those don't fit,
// all letters shrink alike. Each may have a page that slides in.
class UiTabs final : public Component {
public:
    struct Entry {
        std::string LabelKey;
        UiIcon Icon = UiIcon::None;
    };
    static UiTabs& Create(std::string name, RectTransform& parent, const std::vector<Entry>& entries,
                          const UiPlace& place);

    void Select(int index, bool instant = false);
    void SetPage(int index, RectTransform& page);
    UiBadge& AddInlineBadge(int index);
    RectTransform& TabRoot(int index) const;
    int Count() const { return static_cast<int>(tabs.size()); }
    int Selected() const { return selected; }
    Event<int> Changed; // someone chose another one

    void OnTabClicked(int index);
    void Update() override;

private:
    struct Tab {
        Ref<RectTransform> Root, Pill, Page;
        Ref<::Label> Label;
        Ref<Image> Icon;
        Ref<CanvasGroup> PageGroup;
        Ref<UiBadge> Badge;
        float IconWidth = 0; // of what one sees of it
        Vec2 IconCenter{0.0f};
        int BadgeShown = -1; // count when it was laid out last
        float X = 0, W = 0;
    };
    void Add(const Entry& entry, float slot);
    float GroupWidth(const Tab& tab, float font) const;
    void Relayout();
    void CentreTab(Tab& tab);
    void Layout(float dt);
    void ShowPages(float dt);
    const Tab& Chosen() const { return tabs[static_cast<std::size_t>(selected)]; }

    std::vector<Tab> tabs;
    Ref<RectTransform> thumb;
    float barWidth = 0, baseFont = 0, height = 0, lift = 0;
    int selected = -1, previous = -1;
    UiSpring thumbX, thumbWidth;
    float pageTime = 1; // 0 to 1 while pages change places
};
