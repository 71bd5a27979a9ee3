// Template that maps a template id to a small mesh, for screens.
#pragma once

#include <functional>

#include "engine/content/TemplateObject.h"

namespace qorv {

class Mesh;

class MeshDisplayData final : public TemplateObject {
  QORV_TYPE(MeshDisplayData, TemplateObject)
 public:
  // Receives null if the template cannot be loaded.
  using LoadCallback = std::function<void(MeshDisplayData* a_data)>;

  MeshDisplayData();
  ~MeshDisplayData() override;

  const Ref<Mesh>& GetMesh() const { return m_mesh; }

  static Ref<Mesh> GetMesh(int32_t a_tid);
  // Calls the callback immediately if the template is cached.
  static void GetMeshAsync(int32_t a_tid, LoadCallback a_loadCallback);

 private:
  Ref<Mesh> m_mesh;
};

}  // namespace qorv
