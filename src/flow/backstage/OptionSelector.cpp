/*
 * Holds a list of texts and the index of the chosen one, and builds a temporary list on the screen
 * above when pressed. Every change of the index goes through Choose(), which keeps it in range and
 * the label up to date.
 */
#include "flow/backstage/OptionSelector.h"

#include "engine/scene/Resources.h"
#include "engine/ui/Layout.h"
#include "ui/BaseKestrevScreen.h"

REGISTER(OptionSelector)

namespace {
constexpr int ROWS = 13;
constexpr Vector2 ROW_SIZE{200, 72};
}  // namespace

void OptionSelector::OnEnable() {
    Subscribe(Get<Button>()->OnClick, &OptionSelector::Open);
}

void OptionSelector::SetOptions(std::vector<std::string> newOptions, int chosen) {
    options = std::move(newOptions);
    Choose(chosen);
}

void OptionSelector::Choose(int newIndex) {
    // With 5 options, 9 becomes 4. An empty list gives 0, which Text() catches before it indexes.
    index = std::clamp(newIndex, 0, std::max(0, int(options.size()) - 1));
    label->SetText(Text());
}

const std::string& OptionSelector::Text() const {
    static const std::string none;
    return options.empty() ? none : options[std::size_t(index)];
}

void OptionSelector::Open() {
    if (list) return;
    list = Layouts::Make("SelectorList", &Object().GetAbove<BaseKestrevScreen>()->Object());
    list->Get<Button>()->OnClick.Connect(this, [this] { Scene::Destroy(list); });
    Ref<SceneObject> rows = list->Find("rows");
    // Rounds up: 13 options fit in one column, 14 need (14 + 12) / 13 = 2.
    const int columns = (int(options.size()) + ROWS - 1) / ROWS;
    rows->Get<Element>()->SetSizeDelta(Vector2(float(columns), float(ROWS)) * ROW_SIZE + Vector2(40, 64));
    for (int i = 0; i < int(options.size()); ++i) {
        Ref<SceneObject> row = Layouts::Make("SelectorRow", rows);
        row->SetName(options[std::size_t(i)]);
        row->Find("label")->Get<Label>()->SetText(options[std::size_t(i)]);
        row->Find("chosen")->SetActive(i == index);
        // Fills columns from the top, centred on the parent. Of 14 options the last (i = 13) gets
        // the cell (0.5, 6), so the position (100, 432).
        const Vector2 cell(float(i / ROWS) - float(columns - 1) / 2, float(ROWS - 1) / 2 - float(i % ROWS));
        row->Get<Element>()->SetAnchoredPosition(cell * ROW_SIZE);
        row->Get<Button>()->OnClick.Connect(this, [this, i] {
            Scene::Destroy(list);
            Choose(i);
            // Comes last, so that listeners already read the new choice.
            OnChanged();
        });
    }
}
