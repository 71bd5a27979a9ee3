// Buttons and pictures that let go of what they show when they are destroyed, so that screens out of bundles keep no
// textures in memory.
#pragma once

#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"

namespace qorv {

class QVButton final : public Button {
  QORV_TYPE(QVButton, Button)
 public:
  void OnDestroyed() override;

 private:
  // Set in the content: the textures go, too, also for others who show them.
  bool m_UnloadAssets = false;
};

class QVImage final : public Picture {
  QORV_TYPE(QVImage, Picture)
 public:
  void OnDestroyed() override;

 private:
  // Set in the content.
  bool m_UnloadAssets = false;
};

class QVRawImage final : public TexturePicture {
  QORV_TYPE(QVRawImage, TexturePicture)
 public:
  void OnDestroyed() override;

 private:
  // Set in the content.
  bool m_UnloadAssets = false;
};

}  // namespace qorv
