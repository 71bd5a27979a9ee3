#include "engine/view/DroppedCopies.h"

#include "engine/frame/FrameLoop.h"
#include "engine/view/Mesh.h"
#include "engine/view/Texture.h"

namespace qorv {

DroppedCopies& DroppedCopies::Lists() {
  static constexpr int c_behindAllDrawing = 1000;
  static DroppedCopies lists;
  [[maybe_unused]] static const bool registered =
      FrameLoop::Register(FrameLoop::Phase::Drawing, [] { lists.Free(); }, c_behindAllDrawing);
  return lists;
}

void DroppedCopies::Add(Ref<Texture> a_texture) {
  Lists().m_textures.push_back(std::move(a_texture));
}
void DroppedCopies::Add(Ref<Mesh> a_mesh) {
  Lists().m_meshes.push_back(std::move(a_mesh));
}

void DroppedCopies::Free() {
  for (const Ref<Texture>& texture : m_textures) texture.Peek()->FreeCopy();
  for (const Ref<Mesh>& mesh : m_meshes) mesh.Peek()->FreeCopy();
  m_textures.clear();
  m_meshes.clear();
}

}  // namespace qorv
