// Lets code in inner folders read and change the language of the game. QVLocale::SetLocale sets Culture::Current() and
// then raises OnLocaleChanged.
#pragma once

#include <string>

#include "foundation/Port.h"
#include "foundation/events/Event.h"

namespace qorv {

class LocalePort : public PortOf<LocalePort> {
 public:
  virtual ~LocalePort() = default;

  // Returns a code such as "fr_FR", or "en_US" if no language has been set.
  virtual std::string CurrentCode() const;
  // Changes the language and all its files, and saves the choice. Returns false if the language is not supported or is
  // the current one.
  virtual bool SetLocalePreference(const std::string& a_code);
  // Only changes the number format and the language code.
  virtual void TryChangeLocale(const std::string& a_code);

  // StringTable must be the first listener: it discards its texts before visible texts are updated.
  static Event<> OnLocaleChanged;

  static LocalePort& None();
};

}  // namespace qorv
