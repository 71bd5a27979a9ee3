// Shows on a panel what the game's camera sees, and hands taps on that picture on to the map: the map of an event lies
// behind the screen of events. Sits on the picture itself, which is as large as the canvas, so that the labels of the
// map's points stand right on it.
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

  bool InGracePeriod = false;         // taps only tell that it is over
  SceneObject* MapTransform() const;  // takes the labels; may be none

  void OnPointerClick(PointerData& a_data) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowCamera();
  void Release();

  // Set in the tree.
  Ref<TexturePicture> m_rawImage;
  Ref<LocalizationText> m_cannotUseMapDuringGracePerdoidLT;

  Ref<CameraPicture> m_mapRenderTexture;
};

}  // namespace qorv
