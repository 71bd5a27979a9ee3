// Buttons and pictures that release their textures when they are destroyed, so that screens from asset bundles leave no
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
  // Set by the .tree file. If true, the textures are unloaded even if other objects still show them.
  bool m_UnloadAssets = false;
};

class QVImage final : public Picture {
  QORV_TYPE(QVImage, Picture)
 public:
  void OnDestroyed() override;

 private:
  // Set by the .tree file.
  bool m_UnloadAssets = false;
};

class QVRawImage final : public TexturePicture {
  QORV_TYPE(QVRawImage, TexturePicture)
 public:
  void OnDestroyed() override;

 private:
  // Set by the .tree file.
  bool m_UnloadAssets = false;
};

}  // namespace qorv
