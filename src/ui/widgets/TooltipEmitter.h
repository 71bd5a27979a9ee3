// Shows an explanation (HUDFloatyTxt) when its object is tapped.
#pragma once

#include "ui/base/boxes/HUDFloatyTxt.h"

namespace qorv {

class TooltipEmitter final : public Component {
  QORV_TYPE(TooltipEmitter, Component)
 public:
  TooltipEmitter();
  ~TooltipEmitter() override;

  void SetMessage(Ref<LocalizationText> a_message);
  void EmitTooltip();
  void OnStarted() override;

 private:
  // Set by the .tree file.
  Ref<LocalizationText> m_msgString;
  HUDFloatyTxt::MsgType m_msgType = HUDFloatyTxt::MsgType::GENERIC_LIMITER;
  int32_t m_floatTime = 2;
  Ref<SceneObject> m_emitFrom;  // null: its own object
  Vector3 m_emitOffset;
};

}  // namespace qorv
