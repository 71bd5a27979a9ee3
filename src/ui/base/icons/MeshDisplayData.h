// The template by whose id screens name a small mesh.
#pragma once

#include <functional>

#include "engine/content/TemplateObject.h"

namespace qorv {

class Mesh;

class MeshDisplayData final : public TemplateObject {
  QORV_TYPE(MeshDisplayData, TemplateObject)
 public:
  // Gets the template, or none.
  using LoadCallback = std::function<void(MeshDisplayData* a_data)>;

  MeshDisplayData();
  ~MeshDisplayData() override;

  const Ref<Mesh>& GetMesh() const { return m_mesh; }

  static Ref<Mesh> GetMesh(int32_t a_tid);
  // At once when it is in the cache.
  static void GetMeshAsync(int32_t a_tid, LoadCallback a_loadCallback);

 private:
  Ref<Mesh> m_mesh;
};

}  // namespace qorv
