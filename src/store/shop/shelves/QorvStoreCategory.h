// A category of what the shop sells. The shop makes them anew whenever it builds its shelves.
#pragma once

#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class QorvStoreItem;

class QorvStoreCategory : public Object {
  QORV_TYPE(QorvStoreCategory, Object)
 public:
  virtual void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) = 0;  // in place of what the list held
  virtual std::string name() const = 0;
  virtual std::string displayName() const = 0;
  virtual bool IsTimed() const = 0;  // shows a countdown
  virtual TimeSpan TimeRemaining() const = 0;
  virtual bool RequiresRefresh() = 0;  // asked each frame: true when the items must be fetched again
  virtual bool IsRefreshing() const = 0;
  virtual bool AlwaysDisplay() const = 0;  // also when nothing in it can be bought
  virtual bool MeetsRequirements() const { return true; }
};

}  // namespace qorv
