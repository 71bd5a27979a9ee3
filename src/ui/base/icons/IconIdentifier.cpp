#include "ui/base/icons/IconIdentifier.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

QORV_DESCRIBE(IconIdentifier) {
  QORV_FIELDS(m_msgString, m_msgType, m_floatTime, m_emitFrom, m_emitOffset);
  QORV_METHODS(EmitTooltip);
}

IconIdentifier::IconIdentifier() = default;
IconIdentifier::~IconIdentifier() = default;

void IconIdentifier::EmitTooltip() {
  EmitTooltipCustomText(m_msgString, m_madlibs);
}
void IconIdentifier::EmitTooltipWithMadlibs(const Ref<MadlibBlock>& a_madlibs) {
  EmitTooltipCustomText(m_msgString, a_madlibs);
}
void IconIdentifier::EmitTooltipCustomText(const Ref<LocalizationText>& a_customText,
                                           const Ref<MadlibBlock>& a_madLib) {
  SceneObject* from = m_emitFrom ? m_emitFrom.Get() : &Owner();
  HUDFloatyTxt::EmitFloatyTextFromObject(a_customText, from, {m_emitOffset.x, m_emitOffset.y}, m_floatTime, m_msgType,
                                         a_madLib);
}
void IconIdentifier::SetMadlibs(Ref<MadlibBlock> a_block) {
  m_madlibs = std::move(a_block);
}

}  // namespace qorv
