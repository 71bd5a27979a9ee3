// A number that appears at a resource bar, or at the town's experience bar, when the value changes. Its template's
// animation fades it out and destroys it.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Label;

class FadingText final : public Component {
  QORV_TYPE(FadingText, Component)
 public:
  FadingText();
  ~FadingText() override;

  void SetIntValue(int32_t a_value, bool a_withPlus);

 protected:
  void OnDisabled() override;  // destroys the text: if its bar were shown again later, the animation would continue

 private:
  Ref<Label> m_text;
};

}  // namespace qorv
