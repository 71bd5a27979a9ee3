#include "engine/view/Sprite.h"

#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Sprite) {
  type.Namespace("Engine");
  type.With(New<FileForm>(TypeOf<Texture>(), [](EngineObject& a_texture) -> Ref<EngineObject> {
    return Sprite::Make(static_cast<Texture*>(&a_texture));
  }));
  type.With(New<FileForm>(".sprite", [](const ContentFile& a_file) { return ReadAssetFile(a_file, StaticType()); }));
  type.Add("texture", &Self::m_texture);
  type.Add("part", &Self::m_part);
  type.Add("border", &Self::m_border);
  type.Add("margin", &Self::m_margin);
  type.Add("density", &Self::m_density);
}

Ref<Sprite> Sprite::Make(Ref<Texture> a_texture) {
  if (!a_texture) return nullptr;
  Ref<Sprite> sprite = New<Sprite>();
  sprite->m_texture = std::move(a_texture);
  return sprite;
}

Rect Sprite::Part() const {
  if (m_part.width > 0 || !m_texture) return m_part;
  return {0, 0, static_cast<float>(m_texture->Width()), static_cast<float>(m_texture->Height())};
}

}  // namespace qorv
