// What the patcher of the content knows about versions. It installs its side; without it no list of versions can be
// read, and nothing counts as outdated.
#pragma once

#include <functional>
#include <string>

#include "engine/routines/Routine.h"
#include "foundation/Port.h"

namespace qorv {

class PatcherPort : public PortOf<PatcherPort> {
 public:
  struct VersionList {
    bool isRead = false;
    bool hasThisClient = false;
  };

  virtual ~PatcherPort() = default;
  // The release of the data on this device; empty: the one that this client was built with.
  virtual std::string LocalRelease() const { return {}; }
  // The release that the list of versions last gave for this client.
  virtual std::string WebRelease() const { return {}; }
  virtual Routine CheckClientVersion(std::function<void(VersionList)> a_onDone);

  static PatcherPort& None();
};

}  // namespace qorv
