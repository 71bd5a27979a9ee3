#include "engine/screen/Layout.h"

#include <algorithm>
#include <utility>

#include "engine/screen/FitToContent.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/SizeHint.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

namespace {

// The outermost rectangles with pending changes. After c_maxRounds rounds, the rest is left for the next frame, since a
// component might change its size after each layout.
std::vector<Ref<ScreenRect>> s_queue;
constexpr int c_maxRounds = 8;

ScreenRect* s_rebuilt = nullptr;         // the rectangle that Rebuild is processing
const ScreenRect* s_measured = nullptr;  // being measured; changes by its components need no new layout

template <class T>
class Setting {
 public:
  Setting(T& a_place, T a_value) : m_place(a_place), m_before(std::exchange(a_place, a_value)) {}
  ~Setting() { m_place = m_before; }

 private:
  T& m_place;
  T m_before;
};

void TakeLarger(RequiredSize& a_need, const RequiredSize& a_other) {
  a_need.minimum = std::max(a_need.minimum, a_other.minimum);
  a_need.preferred = std::max(a_need.preferred, a_other.preferred);
  a_need.flexible = std::max(a_need.flexible, a_other.flexible);
}

// SizeHint components take precedence over the content of the object.
RequiredSize Ask(const ScreenRect& a_rect, Axis a_axis) {
  RequiredSize hint;
  RequiredSize content;
  for (const Ref<Component>& component : a_rect.Owner().Components()) {
    const TypeInfo& type = component.Peek()->Type();
    if (!type.Is(ScreenPart::StaticType()) || !component->Enabled()) continue;
    auto& part = static_cast<ScreenPart&>(*component);
    TakeLarger(type.Is(SizeHint::StaticType()) ? hint : content,
               a_axis == Axis::Horizontal ? part.MeasureWidth() : part.MeasureHeight());
  }
  auto choose = [](float a_hint, float a_content) { return std::max(a_hint >= 0 ? a_hint : a_content, 0.0f); };
  RequiredSize need;
  need.minimum = choose(hint.minimum, content.minimum);
  need.preferred = std::max(choose(hint.preferred, content.preferred), need.minimum);
  need.flexible = choose(hint.flexible, content.flexible);
  return need;
}

}  // namespace

uint8_t Layout::Measuring(Axis a_axis) {
  return a_axis == Axis::Horizontal ? MeasureWidth : MeasureHeight;
}
uint8_t Layout::Arranging(Axis a_axis) {
  return a_axis == Axis::Horizontal ? ArrangeWidth : ArrangeHeight;
}

void Layout::Mark(ScreenRect& a_rect, uint8_t a_work) {
  if (&a_rect == s_measured) return;
  a_rect.m_work |= a_work;
  ScreenRect* top = a_rect.ActiveGroup() || a_rect.ActiveFitter() ? &a_rect : nullptr;
  for (ScreenRect* child = &a_rect; child->TakesPartInLayout(); child = top) {
    ScreenRect* parent = child->Parent();
    LayoutGroup* group = parent ? parent->ActiveGroup() : nullptr;
    if (!group) break;
    group->ListChild(*child);
    parent->m_work |= a_work;
    top = parent;
  }
  if (top) Queue(*top);
}

void Layout::Queue(ScreenRect& a_top) {
  // Hidden rectangles are marked again when they are shown.
  if (a_top.m_work & Queued || &a_top == s_rebuilt || !a_top.Owner().Shown()) return;
  a_top.m_work |= Queued;
  s_queue.push_back(&a_top);
}

void Layout::Run() {
  for (int round = 0; round < c_maxRounds && !s_queue.empty(); ++round) {
    std::vector<Ref<ScreenRect>> due;
    due.swap(s_queue);
    // Outer rectangles first, since they may resize the inner ones.
    std::vector<std::pair<int, ScreenRect*>> order;
    for (const Ref<ScreenRect>& rect : due) {
      rect.Peek()->m_work &= ~Queued;
      if (rect) order.emplace_back(rect->Depth(), rect.Peek());
    }
    std::stable_sort(order.begin(), order.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (const auto& [depth, rect] : order) {
      if (!rect->Destroyed() && rect->Owner().Shown() && rect->m_work & All) Rebuild(*rect);
    }
  }
}

void Layout::RebuildNow(ScreenRect& a_rect) {
  Mark(a_rect, All);
  if (!a_rect.Owner().Shown()) {
    ScreenRect* top = &a_rect;
    while (top->TakesPartInLayout() && top->Parent() && top->Parent()->ActiveGroup()) top = top->Parent();
    Rebuild(*top);
    return;
  }
  for (int round = 0; round < c_maxRounds; ++round) {
    ScreenRect* next = nullptr;
    int depth = 0;
    for (const Ref<ScreenRect>& rect : s_queue) {
      if (!rect || !(rect->m_work & All) || !rect->Owner().Shown()) continue;
      const SceneObject& owner = rect->Owner();
      if (!owner.IsInside(&a_rect.Owner()) && !a_rect.Owner().IsInside(&owner)) continue;
      const int found = rect->Depth();
      if (!next || found < depth) {
        next = rect.Peek();
        depth = found;
      }
    }
    if (!next) return;
    Rebuild(*next);
  }
}

void Layout::Rebuild(ScreenRect& a_top) {
  {
    const ScreenRect::Change change(a_top);
    const Setting rebuilt(s_rebuilt, &a_top);
    Guarded(&a_top, "layout", [&] {
      for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        Measure(a_top, axis);
        FitAlong(a_top, axis);
        Arrange(a_top, axis);
      }
    });
  }
  if (a_top.m_work & All) Queue(a_top);
}

void Layout::Measure(ScreenRect& a_rect, Axis a_axis) {
  if (!(a_rect.m_work & Measuring(a_axis))) return;
  if (LayoutGroup* group = a_rect.ActiveGroup()) group->UpdateItems(a_axis);
  const Setting measured(s_measured, static_cast<const ScreenRect*>(&a_rect));
  a_rect.m_required[static_cast<int>(a_axis)] = Ask(a_rect, a_axis);
  a_rect.m_work &= ~Measuring(a_axis);
}

void Layout::FitAlong(ScreenRect& a_rect, Axis a_axis) {
  const FitToContent* fitter = a_rect.ActiveFitter();
  const Fit fit = fitter ? fitter->Along(a_axis) : Fit::Off;
  if (fit == Fit::Off) return;
  const RequiredSize& need = a_rect.m_required[static_cast<int>(a_axis)];
  const float size = fit == Fit::Minimum ? need.minimum : need.preferred;
  const float largest = fitter->Largest(a_axis);
  a_rect.SetSize(a_axis, largest > 0 ? std::min(size, largest) : size);
}

void Layout::Arrange(ScreenRect& a_rect, Axis a_axis) {
  if (!(a_rect.m_work & Arranging(a_axis))) return;
  if (LayoutGroup* group = a_rect.ActiveGroup()) group->UpdatePlaces(a_axis);
  // If the new size has changed the required size, the rectangle is arranged again in the next round.
  if (!(a_rect.m_work & Measuring(a_axis))) a_rect.m_work &= ~Arranging(a_axis);
}

}  // namespace qorv
