/*
 * Drops the references to sprites and textures on destruction, and first unloads the underlying
 * textures if m_UnloadAssets is set.
 */
#include "ui/widgets/QVControls.h"

#include "engine/content/Content.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QVButton) {
  type.Namespace("Platform.UI");
  QORV_FIELDS(m_UnloadAssets);
}

QORV_DESCRIBE(QVImage) {
  type.Namespace("Platform.UI");
  QORV_FIELDS(m_UnloadAssets);
}

QORV_DESCRIBE(QVRawImage) {
  type.Namespace("Platform.UI");
  QORV_FIELDS(m_UnloadAssets);
}

namespace {

void ReleaseSprite(const Ref<Sprite>& a_sprite, bool a_unloads) {
  // A state sprite that is not set is null and is skipped.
  if (a_sprite && a_unloads) Content::Unload(a_sprite->Picture().Get());
}

}  // namespace

void QVButton::OnDestroyed() {
  Button::OnDestroyed();
  // Read before SetSprites clears them. Only the three state sprites are unloaded here; the target
  // is merely let go.
  const ControlSprites sprites = Sprites();
  for (const Ref<Sprite>& sprite : {sprites.highlighted, sprites.pressed, sprites.disabled}) {
    ReleaseSprite(sprite, m_UnloadAssets);
  }
  SetSprites({});
  SetTarget(nullptr);
}
void QVImage::OnDestroyed() {
  ReleaseSprite(GetSprite(), m_UnloadAssets);
  SetSprite(nullptr);
}
void QVRawImage::OnDestroyed() {
  if (GetTexture() && m_UnloadAssets) Content::Unload(GetTexture().Get());
  SetTexture(nullptr);
}

}  // namespace qorv
