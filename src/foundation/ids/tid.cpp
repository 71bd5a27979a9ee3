#include "foundation/ids/tid.h"

#include "foundation/files/Cipher.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"

namespace qorv {

int32_t tid::GenerateTemplateID() {
  uint32_t id = NULL_ID;
  while (IsNull(id)) id = HashAlgorithms::DJBHash(Cipher::NewGuid());
  return static_cast<int32_t>(id);
}

std::string tid::ToString() const {
  return ToText(UTID());
}

QORV_DESCRIBE_STRUCT(tid) {
  QORV_FIELDS(m_uniqueID);
}

}  // namespace qorv
