#include "serialization/ports/SecureFilePort.h"

#include <utility>

namespace qorv {

static SecureFilePort::Decoder s_decoder = nullptr;

std::string SecureFilePort::Decode(std::string a_data) {
  return s_decoder ? s_decoder(std::move(a_data)) : a_data;
}
void SecureFilePort::Install(Decoder a_decoder) {
  s_decoder = a_decoder;
}

}  // namespace qorv
