// Shows the map of an event, which is behind the events screen: renders the game's camera into a picture, and forwards
// taps on the picture to the map. The component is on the picture itself, which has the size of the canvas, so that the
// labels of the map's points have the right positions.
#pragma once

#include "engine/scene/Component.h"
#include "engine/screen/PointerEvents.h"

namespace qorv {

class CameraPicture;
class LocalizationText;
class TexturePicture;

class EventMapInputPassthrough final : public Component, public PointerClickHandler {
  QORV_TYPE(EventMapInputPassthrough, Component)
 public:
  EventMapInputPassthrough();
  ~EventMapInputPassthrough() override;

  bool InGracePeriod = false;         // if true, taps only show a message that the event is over
  SceneObject* MapTransform() const;  // parent for the labels of the map; may be null

  void OnPointerClick(PointerData& a_data) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowCamera();
  void Release();

  // Set by the .tree file.
  Ref<TexturePicture> m_rawImage;
  Ref<LocalizationText> m_cannotUseMapDuringGracePerdoidLT;

  Ref<CameraPicture> m_mapRenderTexture;
};

}  // namespace qorv
