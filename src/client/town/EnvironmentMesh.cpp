#include "client/town/EnvironmentMesh.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EnvironmentMesh) {
  type.Add("m_meshData", &Self::m_meshData);
  type.Add("m_meshMaterial", &Self::m_meshMaterial);
}

}  // namespace qorv
