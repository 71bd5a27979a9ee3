// Opens the device's mail program with a prepared message.
#pragma once

#include <string>
#include <vector>

namespace qorv {

class EmailMessage {
 public:
  EmailMessage(std::string a_subject, std::string a_body)
      : m_body(std::move(a_body)), m_subject(std::move(a_subject)) {}
  const std::string& Body() const { return m_body; }
  const std::string& Subject() const { return m_subject; }
  void Send(const std::vector<std::string>& a_recipients) const;

 private:
  std::string m_body;
  std::string m_subject;
};

}  // namespace qorv
