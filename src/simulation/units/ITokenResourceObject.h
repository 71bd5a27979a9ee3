// A type of unit or tower for which the player collects tokens. These tokens are a separate currency.
#pragma once

#include <string>

namespace qorv {

class ITokenResourceObject {
 public:
  virtual ~ITokenResourceObject() = default;

  virtual const std::string& TokenResourceID() const = 0;
  virtual void SetTokenResourceID(std::string a_id) = 0;
  virtual std::string GetResourceName() const = 0;
  virtual bool IsResourceObject() const = 0;
  virtual std::string ResourceTitle() const = 0;
  virtual std::string ResourceDescription() const = 0;
};

}  // namespace qorv
