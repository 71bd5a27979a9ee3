#include "ui/base/icons/MeshDisplayData.h"

#include "engine/view/Mesh.h"
#include "foundation/types/Describe.h"
#include "serialization/ETLAttributes.h"
#include "ui/base/icons/DisplayDataLoad.h"

namespace qorv {

QORV_DESCRIBE(MeshDisplayData) {
  type.With(New<CreateETLObjectTypeAttribute>("MeshDisplayData"));
  QORV_FIELDS(m_mesh);
}

MeshDisplayData::MeshDisplayData() = default;
MeshDisplayData::~MeshDisplayData() = default;

Ref<Mesh> MeshDisplayData::GetMesh(int32_t a_tid) {
  const Ref<MeshDisplayData> data = AssetCacher::Get().CacheAsset<MeshDisplayData>(a_tid);
  return data ? data->m_mesh : nullptr;
}

void MeshDisplayData::GetMeshAsync(int32_t a_tid, LoadCallback a_loadCallback) {
  LoadDisplayDataAsync<MeshDisplayData>(a_tid, std::move(a_loadCallback));
}

}  // namespace qorv
