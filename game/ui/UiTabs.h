#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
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
enum class UiIcon;
struct UiPlace;

// A row of tabs with a golden thumb behind the selected one. Tabs are as wide as their content; when they don't fit,
// all labels shrink alike. A tab may have a page, which slides in when it is selected.
class UiTabs final : public Component {
public:
    struct Entry {
        std::string LabelKey;
        UiIcon Icon{};
    };
    static UiTabs& Create(std::string name, RectTransform& parent, const std::vector<Entry>& entries,
                          const UiPlace& place);

    void Select(int index, bool instant = false);
    void SetPage(int index, RectTransform& page);
    UiBadge& AddInlineBadge(int index);
    RectTransform& TabRoot(int index) const;
    int Count() const { return static_cast<int>(tabs.size()); }
    int Selected() const { return selected; }
    Event<int> Changed; // a tab was selected; not raised by an instant Select

    void OnTabClicked(int index);
    void Update() override;

private:
    struct Tab {
        Ref<RectTransform> Root, Pill, Page;
        Ref<::Label> Label;
        Ref<Image> Icon;
        Ref<CanvasGroup> PageGroup;
        Ref<UiBadge> Badge;
        float IconWidth = 0; // width of the icon's visible part
        Vec2 IconCenter{0.0f};
        int BadgeShown = -1; // badge count at the last layout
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
    float pageTime = 1; // 0 to 1 while the new page replaces the old one
};
