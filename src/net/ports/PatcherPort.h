// Version information from the content patcher, which implements this port. Without an implementation, the version list
// cannot be read and nothing counts as out of date.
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
  // The release of the data on this device. Empty if it is the release that this client was built with.
  virtual std::string LocalRelease() const { return {}; }
  // The release for this client in the last version list.
  virtual std::string WebRelease() const { return {}; }
  virtual Routine CheckClientVersion(std::function<void(VersionList)> a_onDone);

  static PatcherPort& None();
};

}  // namespace qorv
