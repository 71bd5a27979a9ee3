// Plays the cinematics of points of interest for the simulation, which asks through its port. The client's root
// installs it.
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
