// The languages of the game, as far as texts and the choice of a language need them. Whoever changes the language sets
// Culture::Current() first and raises OnLocaleChanged then.
#pragma once

#include <string>

#include "foundation/Port.h"
#include "foundation/events/Event.h"

namespace qorv {

class LocalePort : public PortOf<LocalePort> {
 public:
  virtual ~LocalePort() = default;

  // "fr_FR"; English while none was set.
  virtual std::string CurrentCode() const;
  // Changes the language with all its files, and keeps the choice for the next start. False for one that is not known.
  virtual bool SetLocalePreference(const std::string& a_code);
  // Changes only how numbers are written and what the language is called.
  virtual void TryChangeLocale(const std::string& a_code);

  // The string table hears of it first and forgets its texts, then every text on screen reads its own anew.
  static Event<> OnLocaleChanged;

  static LocalePort& None();
};

}  // namespace qorv
