// The picture of something that comes on top of an offer, for nothing.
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
  void InitAsArtifact() {}  // as it is in the tree

 private:
  Ref<Picture> m_displayImage;  // set in the tree
};

}  // namespace qorv
