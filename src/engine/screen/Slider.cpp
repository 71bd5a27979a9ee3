#include "engine/screen/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/screen/Canvas.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(SlideDirection) {
  type.Namespace("Engine");
  QORV_MEMBERS(SlideDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom);
}

QORV_DESCRIBE(Slider) {
  type.Namespace("Engine");
  type.Add("value", &Self::m_value).Then<&ScreenPart::FieldWasWritten>();
  type.Add("direction", &Self::m_direction).Then<&ScreenPart::FieldWasWritten>();
  type.Add("handle", &Self::m_handle).Then<&ScreenPart::FieldWasWritten>();
  type.Add("fill", &Self::m_fill).Then<&ScreenPart::FieldWasWritten>();
  QORV_FIELDS(onChanged);
}

QORV_DESCRIBE(ScrollBar) {
  type.Namespace("Engine");
  type.Add("size", &Self::m_size).Then<&ScreenPart::FieldWasWritten>();
}

void Slider::Change(float a_value, bool a_notifies) {
  if (std::isnan(a_value)) return;
  const float value = std::clamp(a_value, 0.0f, 1.0f);
  if (value == m_value) return;
  m_value = value;
  PlaceParts();
  if (a_notifies) onChanged.Raise(value);
}

void Slider::SetParts(Ref<ScreenRect> a_handle, Ref<ScreenRect> a_fill) {
  m_handle = std::move(a_handle);
  m_fill = std::move(a_fill);
  PlaceParts();
}

void Slider::SetDirection(SlideDirection a_direction) {
  auto isAcross = [](SlideDirection a_way) { return a_way <= SlideDirection::RightToLeft; };
  if (isAcross(a_direction) != isAcross(m_direction)) {
    // Across the new direction, the parts fill their parents.
    for (const Ref<ScreenRect>& part : {m_handle, m_fill}) {
      if (part) part->SetAnchors({0, 0}, {1, 1});
    }
  }
  m_direction = a_direction;
  PlaceParts();
}

void Slider::OnEnabled() {
  Control::OnEnabled();
  PlaceParts();
}

void Slider::OnFieldWritten() {
  Control::OnFieldWritten();
  PlaceParts();
}

void Slider::PlaceParts() {
  const bool isAcross = m_direction <= SlideDirection::RightToLeft;
  const bool isBackwards = m_direction == SlideDirection::RightToLeft || m_direction == SlideDirection::TopToBottom;
  auto place = [&](const Ref<ScreenRect>& a_rect, float a_from, float a_to) {
    if (!a_rect) return;
    if (isBackwards) {
      const float from = a_from;
      a_from = 1 - a_to;
      a_to = 1 - from;
    }
    Vector2 min = a_rect->AnchorMin();
    Vector2 max = a_rect->AnchorMax();
    (isAcross ? min.x : min.y) = a_from;
    (isAcross ? max.x : max.y) = a_to;
    a_rect->SetAnchors(min, max);
  };
  const float length = std::clamp(HandleShare(), 0.0f, 1.0f);
  const float start = m_value * (1 - length);
  place(m_handle, start, start + length);
  place(m_fill, 0, m_value);
}

void Slider::OnPointerDown(PointerData& a_data) {
  Control::OnPointerDown(a_data);
  m_grip = 0;
  Vector2 local;
  Canvas* canvas = Place().GetCanvas();
  const Camera* camera = canvas ? canvas->Root().GetCamera() : nullptr;
  if (m_handle && Canvas::ScreenToLocal(*m_handle, a_data.at, camera, local) && m_handle->Area().Contains(local)) {
    const Vector2 offset = local - m_handle->Area().Center();
    m_grip = m_direction <= SlideDirection::RightToLeft ? offset.x : offset.y;
    return;  // the handle does not move until the finger does
  }
  Follow(a_data);
}

void Slider::OnDrag(PointerData& a_data) {
  Follow(a_data);
}

void Slider::Follow(const PointerData& a_data) {
  const ScreenRect* track = m_handle ? m_handle->Parent() : &Place();
  if (!Usable() || !track) return;
  Canvas* canvas = Place().GetCanvas();
  Vector2 local;
  if (!Canvas::ScreenToLocal(*track, a_data.at, canvas ? canvas->Root().GetCamera() : nullptr, local)) return;
  const bool isAcross = m_direction <= SlideDirection::RightToLeft;
  const Rect area = track->Area();
  const float length = isAcross ? area.width : area.height;
  const float way = length * (1 - HandleShare());
  if (!(way > 0)) return;
  const float at = (isAcross ? local.x - area.x : local.y - area.y) - m_grip - length * HandleShare() / 2;
  float share = std::clamp(at / way, 0.0f, 1.0f);
  if (m_direction == SlideDirection::RightToLeft || m_direction == SlideDirection::TopToBottom) share = 1 - share;
  SetValue(share);
}

void ScrollBar::SetSize(float a_share) {
  if (m_size == a_share) return;
  m_size = a_share;
  PlaceParts();
}

}  // namespace qorv
