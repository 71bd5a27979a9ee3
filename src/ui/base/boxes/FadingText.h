// The number that rises from a resource bar when it changes. Its template fades it and takes it away.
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
  void OnDisabled() override;  // its bar is hidden: it would go on with the next change

 private:
  Ref<Label> m_text;
};

}  // namespace qorv
