#include "ui/widgets/TooltipEmitter.h"

#include <utility>

#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

QORV_DESCRIBE(TooltipEmitter) {
  QORV_FIELDS(m_msgString, m_msgType, m_floatTime, m_emitFrom, m_emitOffset);
  QORV_METHODS(EmitTooltip);
}

TooltipEmitter::TooltipEmitter() = default;
TooltipEmitter::~TooltipEmitter() = default;

// Only objects with a visual receive taps, so an invisible picture is added if there is none. A picture without a
// sprite becomes invisible.
void TooltipEmitter::OnStarted() {
  Owner().GetOrAdd<Button>()->onClick.Add(this, &TooltipEmitter::EmitTooltip);
  if (Get<Visual>() && !Get<Picture>()) return;
  auto* picture = Owner().GetOrAdd<Picture>();
  if (!picture->GetSprite()) picture->SetColor({0, 0, 0, 0});
}

void TooltipEmitter::SetMessage(Ref<LocalizationText> a_message) {
  m_msgString = std::move(a_message);
}
void TooltipEmitter::EmitTooltip() {
  SceneObject* from = m_emitFrom ? m_emitFrom.Get() : &Owner();
  HUDFloatyTxt::EmitFloatyTextFromObject(m_msgString, from, {m_emitOffset.x, m_emitOffset.y}, m_floatTime, m_msgType);
}

}  // namespace qorv
