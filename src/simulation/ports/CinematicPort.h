// Plays the cinematics of points of interest before and after a battle. By default no cinematic is available and no
// stage can be created.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Port.h"
#include "foundation/events/Event.h"

namespace qorv {

struct CinematicActorEntry;

enum class CinematicResponse : int32_t {
  CINEMATIC_COMPLETE,
  CINEMATIC_SKIPPED,
  CINEMATIC_INVALID_TEMPLATE_ID,
  CINEMATIC_ERROR,
};

// Plays one cinematic. Destroys itself afterwards.
class CinematicStage : public Object {
 public:
  // Raised by all stages. Subscribers must remove themselves.
  static Event<CinematicResponse> CinematicCompleteEvent;

  virtual void Initialize(int32_t a_cinematicID, const std::vector<CinematicActorEntry>& a_actors) = 0;
  virtual void Play() = 0;
  virtual void PlayOutro() = 0;
  virtual void SkipCinematic() = 0;
  virtual void DestroyStage() = 0;
  virtual std::string CinematicName() const = 0;  // empty if unknown
};

class CinematicPort : public PortOf<CinematicPort> {
 public:
  virtual ~CinematicPort() = default;

  virtual bool IsAvailable(int32_t /*a_assetID*/) const { return false; }
  virtual Ref<CinematicStage> CreateStage(int32_t /*a_stageID*/) { return nullptr; }
  // Seconds from the start of the cinematic. Return nullopt if there is no such moment.
  virtual std::optional<float> FirstKeyFrame(int32_t /*a_cinematicID*/) const { return std::nullopt; }
  virtual std::optional<float> FirstCameraShot(int32_t /*a_cinematicID*/) const { return std::nullopt; }

  virtual void PreloadHud() {}  // including the dialog window
  virtual bool IsHudLoaded() const { return true; }
  virtual void ShowHud() {}
  virtual void DestroyHud() {}
};

}  // namespace qorv
