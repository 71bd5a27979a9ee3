// Explains an icon with a HUDFloatyTxt when the icon is tapped.
#pragma once

#include "ui/base/boxes/HUDFloatyTxt.h"

namespace qorv {

class IconIdentifier final : public Component {
  QORV_TYPE(IconIdentifier, Component)
 public:
  IconIdentifier();
  ~IconIdentifier() override;

  void EmitTooltip();  // called when the icon is tapped
  void EmitTooltipWithMadlibs(const Ref<MadlibBlock>& a_madlibs);
  void EmitTooltipCustomText(const Ref<LocalizationText>& a_customText, const Ref<MadlibBlock>& a_madLib);
  void SetMadlibs(Ref<MadlibBlock> a_block);

 private:
  Ref<LocalizationText> m_msgString;
  HUDFloatyTxt::MsgType m_msgType = HUDFloatyTxt::MsgType::GENERIC_LIMITER;
  int32_t m_floatTime = 2;
  Ref<SceneObject> m_emitFrom;  // null: the icon itself
  Vector3 m_emitOffset;
  Ref<MadlibBlock> m_madlibs;
};

}  // namespace qorv
