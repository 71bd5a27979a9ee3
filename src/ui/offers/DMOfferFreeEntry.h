// The icon of a free item in an offer.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Picture;

class DMOfferFreeEntry final : public Component {
  QORV_TYPE(DMOfferFreeEntry, Component)
 public:
  void InitAsSafe();
  void InitAsCurrency(Enums::RTYPE a_resource);
  void InitAsArtifact() {}  // keeps the picture of the .tree file

 private:
  Ref<Picture> m_displayImage;  // set by the .tree file
};

}  // namespace qorv
