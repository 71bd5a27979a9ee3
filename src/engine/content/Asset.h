// Base of what is authored in files or made in their place: textures, materials, sounds, data. See Content.h.
#pragma once

#include "engine/scene/EngineObject.h"

namespace qorv {

class Asset : public EngineObject {
  QORV_TYPE(Asset, EngineObject)
 protected:
  Asset() = default;
};

}  // namespace qorv
