/*
 * Holds the known number formats in a constant table and switches the current one by an atomic
 * pointer into it, so references from Current() stay valid after a change.
 */
#include "foundation/text/Culture.h"

#include <atomic>

namespace qorv {
namespace {

constexpr std::string_view c_hardBlank = "\u00A0";

// The invariant culture must stay first, as Invariant() and s_current refer to it by index.
constexpr Culture c_cultures[] = {
    {""},      {"en-US"}, {"es-ES", ",", "."},         {"pt-BR", ",", "."},
    {"zh-HK"}, {"zh-TW"}, {"de-DE", ",", "."},         {"fr-FR", ",", c_hardBlank},
    {"ja-JP"}, {"ko-KR"}, {"ru-RU", ",", c_hardBlank}, {"it-IT", ",", "."},
};

std::atomic<const Culture*> s_current = &c_cultures[0];

}  // namespace

const Culture& Culture::Invariant() {
  return c_cultures[0];
}

const Culture* Culture::Find(std::string_view a_name) {
  for (const Culture& culture : c_cultures)
    if (culture.name == a_name) return &culture;
  return nullptr;
}

const Culture& Culture::Current() {
  return *s_current;
}

// An unknown name leaves the current culture unchanged.
void Culture::SetCurrent(const Culture& a_culture) {
  // a_culture may be temporary, so its entry in the table is used.
  if (const Culture* known = Find(a_culture.name)) s_current = known;
}

}  // namespace qorv
