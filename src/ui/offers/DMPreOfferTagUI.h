// A label with an advantage of a booster.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizedText;
class Picture;
class Shadow;

class DMPreOfferTagUI final : public Component {
  QORV_TYPE(DMPreOfferTagUI, Component)
 public:
  DMPreOfferTagUI();
  ~DMPreOfferTagUI() override;

  void Init(const std::string& a_text, Enums::RARITY a_rarity);  // also makes the label visible

 private:
  // Set by the .tree file.
  Ref<LocalizedText> m_text;
  Ref<Picture> m_background;
  Ref<Picture> m_glowImage;
  Ref<Shadow> m_labelOutline;
  Ref<Shadow> m_shadowOutline;
};

}  // namespace qorv
