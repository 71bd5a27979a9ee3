// Implements CinematicPort, through which the simulation plays the cinematics of points of interest.
#pragma once

#include "simulation/ports/CinematicPort.h"

namespace qorv {

class Cinematics final : public CinematicPort {
 public:
  bool IsAvailable(int32_t a_assetID) const override;
  Ref<CinematicStage> CreateStage(int32_t a_stageID) override;
  std::optional<float> FirstKeyFrame(int32_t a_cinematicID) const override;
  std::optional<float> FirstCameraShot(int32_t a_cinematicID) const override;

  void PreloadHud() override;
  bool IsHudLoaded() const override;
  void ShowHud() override;
  void DestroyHud() override;
};

}  // namespace qorv
