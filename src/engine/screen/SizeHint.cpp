#include "engine/screen/SizeHint.h"

#include "engine/screen/Layout.h"
#include "engine/screen/LayoutGroup.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(RequiredSize) {
  type.Namespace("Engine");
  QORV_FIELDS(minimum, preferred, flexible);
}

QORV_DESCRIBE(SizeHint) {
  type.Namespace("Engine");
  type.Add("width", &Self::m_width).Then<&ScreenPart::FieldWasWritten>();
  type.Add("height", &Self::m_height).Then<&ScreenPart::FieldWasWritten>();
  type.Add("ignoresLayout", &Self::m_ignoresLayout).Then<&ScreenPart::FieldWasWritten>();
}

void SizeHint::OnAttached() {
  ScreenPart::OnAttached();
  if (!Place().m_hint) Place().m_hint = this;
}

void SizeHint::Set(float& a_field, float a_value) {
  if (a_field == a_value) return;
  a_field = a_value;
  MarkLayout();
}

void SizeHint::SetIgnoresLayout(bool a_ignores) {
  if (m_ignoresLayout == a_ignores) return;
  m_ignoresLayout = a_ignores;
  OnFieldWritten();
}

void SizeHint::OnEnabled() {
  OnFieldWritten();
}

void SizeHint::OnDisabled() {
  OnFieldWritten();
}

void SizeHint::OnFieldWritten() {
  const ScreenRect* parent = Place().Parent();
  if (parent && parent->m_group) parent->m_group->ItemsChanged();
  MarkLayout();
}

}  // namespace qorv
