// A speech bubble with the face and the name of who speaks.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;
enum class InputType : int32_t;

class TutorialPopup : public Component {
  QORV_TYPE(TutorialPopup, Component)
};

class TutorialDialogPopup final : public TutorialPopup {
  QORV_TYPE(TutorialDialogPopup, TutorialPopup)
 public:
  // With a_closeOnScreenTap the next tap closes it, once so many seconds are over.
  void InitDialog(Ref<LocalizationText> a_text, Ref<LocalizationText> a_speakerName, int32_t a_iconTID,
                  bool a_closeOnScreenTap, Ref<MadlibBlock> a_madLibs, float a_delay);
  void CloseEvent(InputType a_type);  // TouchUp closes it
};

}  // namespace qorv
