// The textures and meshes whose readable data was released with DropCopy in this frame. The window copies the data to
// the graphics device when it draws. After drawing, the memory is freed, also if there is no window.
#pragma once

#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class Mesh;
class Texture;

class DroppedCopies {
 public:
  static void Add(Ref<Texture> a_texture);
  static void Add(Ref<Mesh> a_mesh);

  static const std::vector<Ref<Texture>>& Textures() { return Lists().m_textures; }
  static const std::vector<Ref<Mesh>>& Meshes() { return Lists().m_meshes; }

 private:
  static DroppedCopies& Lists();
  void Free();

  std::vector<Ref<Texture>> m_textures;
  std::vector<Ref<Mesh>> m_meshes;
};

}  // namespace qorv
