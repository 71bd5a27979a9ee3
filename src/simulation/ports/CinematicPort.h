// The cinematics of points of interest, as the combat plays them before and after a fight. Without cinematics nothing
// is available and no stage can be made.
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

// Where one cinematic plays. It goes by itself when that is over.
class CinematicStage : public Object {
 public:
  // Raised by every stage; never cleared.
  static Event<CinematicResponse> CinematicCompleteEvent;

  virtual void Initialize(int32_t a_cinematicID, const std::vector<CinematicActorEntry>& a_actors) = 0;
  virtual void Play() = 0;
  virtual void PlayOutro() = 0;
  virtual void SkipCinematic() = 0;
  virtual void DestroyStage() = 0;
  virtual std::string CinematicName() const = 0;  // empty when it is not known
};

class CinematicPort : public PortOf<CinematicPort> {
 public:
  virtual ~CinematicPort() = default;

  virtual bool IsAvailable(int32_t /*a_assetID*/) const { return false; }
  virtual Ref<CinematicStage> CreateStage(int32_t /*a_stageID*/) { return nullptr; }
  // In seconds from its start; none when there is no such moment.
  virtual std::optional<float> FirstKeyFrame(int32_t /*a_cinematicID*/) const { return std::nullopt; }
  virtual std::optional<float> FirstCameraShot(int32_t /*a_cinematicID*/) const { return std::nullopt; }

  virtual void PreloadHud() {}  // with the window of its dialogs
  virtual bool IsHudLoaded() const { return true; }
  virtual void ShowHud() {}
  virtual void DestroyHud() {}

  static CinematicPort& None();
};

}  // namespace qorv
