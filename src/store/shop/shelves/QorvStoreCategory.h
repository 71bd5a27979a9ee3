// A category of items in the shop. The shop creates new objects each time it updates its contents.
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
  virtual void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) = 0;  // replaces the contents of a_fill
  virtual std::string name() const = 0;
  virtual std::string displayName() const = 0;
  virtual bool IsTimed() const = 0;  // true if a countdown is shown
  virtual TimeSpan TimeRemaining() const = 0;
  virtual bool RequiresRefresh() = 0;  // called in each frame; returns true if GetStoreItems must be called again
  virtual bool IsRefreshing() const = 0;
  virtual bool AlwaysDisplay() const = 0;  // true if the category is also shown when no items can be bought
  virtual bool MeetsRequirements() const { return true; }
};

}  // namespace qorv
