#include "client/town/EnvironmentMesh.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EnvironmentMesh) {
  QORV_FIELDS(m_meshData, m_meshMaterial);
}

}  // namespace qorv
