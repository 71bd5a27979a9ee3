// A small web server for tests: it hears on a free port of this device and answers as the test says. The answering
// function runs on the server's threads and may wait.
#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <thread>
#include <vector>

namespace qorv {

// One thread accepts connections, and each connection gets a thread of its own that reads one
// request, calls the answering function, writes the reply and closes. Calls of the answering
// function can overlap, so it must guard what it shares between them.
class TestWebServer {
 public:
  struct Request {
    std::string method;
    std::string target;                          // "/path?query"
    std::map<std::string, std::string> headers;  // by lower-case name
    std::string body;

    // ReadHead stores names in lower case, so ask for "content-type" and not "Content-Type". A
    // missing header gives an empty text.
    std::string Header(const std::string& a_name) const { return headers.contains(a_name) ? headers.at(a_name) : ""; }
  };
  struct Reply {
    std::string status = "200 OK";
    std::string headers = "";  // lines that end with "\r\n"
    std::string body = "";
    // Content-Length still names the full size. With a body of 10 bytes and breakAfter 4, the
    // client is promised 10, gets 4 and then sees the connection end.
    size_t breakAfter = std::string::npos;  // the connection ends after so many bytes of the body
  };
  using Answer = std::function<Reply(const Request&)>;

  // What is read from and written to a connection; TLS puts itself in between.
  class Channel {
   public:
    explicit Channel(int a_socket) : m_socket(a_socket) {}
    // The channel owns the socket, so destroying it is what ends the connection.
    virtual ~Channel() { ::close(m_socket); }
    virtual long Read(char* a_bytes, size_t a_size) { return ::recv(m_socket, a_bytes, a_size, 0); }
    // Without MSG_NOSIGNAL, writing to a client that has already gone would raise SIGPIPE and end
    // the test process.
    virtual long Write(const char* a_bytes, size_t a_size) { return ::send(m_socket, a_bytes, a_size, MSG_NOSIGNAL); }

   protected:
    int m_socket;
  };
  using Opener = std::function<std::unique_ptr<Channel>(int a_socket)>;

  explicit TestWebServer(
      Answer a_answer, Opener a_open = [](int a_socket) { return std::make_unique<Channel>(a_socket); })
      : m_answer(std::move(a_answer)), m_open(std::move(a_open)), m_socket(::socket(AF_INET, SOCK_STREAM, 0)) {
    // The port stays 0, which lets bind choose a free one; getsockname then reads back which it
    // was.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* general = reinterpret_cast<sockaddr*>(&address);
    if (::bind(m_socket, general, size) != 0 || ::listen(m_socket, 200) != 0) abort();
    ::getsockname(m_socket, general, &size);
    m_port = ntohs(address.sin_port);
    // Starts last, because Listen uses the listening socket and m_open at once.
    m_thread = std::thread([this] { Listen(); });
  }
  // The shutdown wakes the blocked accept with an error, which ends the loop in Listen. The join
  // also waits for open conversations, so an answering function that never returns blocks here.
  // The socket is closed only when no thread uses its number any more.
  ~TestWebServer() {
    ::shutdown(m_socket, SHUT_RDWR);
    m_thread.join();
    ::close(m_socket);
  }
  TestWebServer(const TestWebServer&) = delete;
  TestWebServer& operator=(const TestWebServer&) = delete;

  std::string Address(const std::string& a_path, const std::string& a_scheme = "http") const {
    return a_scheme + "://127.0.0.1:" + std::to_string(m_port) + a_path;
  }

 private:
  void Listen() {
    std::list<std::thread> conversations;
    for (int socket; (socket = ::accept(m_socket, nullptr, nullptr)) >= 0;) {
      // The socket is captured by value, since the loop overwrites it with the next connection.
      // The opened channel is a temporary that lives until Converse returns.
      conversations.emplace_back([this, socket] { Converse(*m_open(socket)); });
    }
    for (std::thread& conversation : conversations) conversation.join();
  }

  void Converse(Channel& a_channel) {
    Request request;
    if (!ReadRequest(a_channel, request)) return;
    Reply reply = m_answer(request);
    std::string text = "HTTP/1.1 " + reply.status + "\r\n" + reply.headers +
                       "Connection: close\r\nContent-Length: " + std::to_string(reply.body.size()) + "\r\n\r\n" +
                       reply.body.substr(0, reply.breakAfter);
    // Write may take only a part of the text, so the rest is offered again until all is sent or
    // the client is gone.
    for (size_t sent = 0; sent < text.size();) {
      long count = a_channel.Write(text.data() + sent, text.size() - sent);
      if (count <= 0) return;
      sent += static_cast<size_t>(count);
    }
  }

  static bool ReadRequest(Channel& a_channel, Request& a_request) {
    std::string text;
    size_t head = std::string::npos;
    size_t length = 0;
    // Until the head is complete, its end is unknown and reading goes on. After that, a head that
    // ends at 50 with a length of 10 needs 64 bytes, 4 of them for the blank line.
    while (head == std::string::npos || text.size() < head + 4 + length) {
      char bytes[16384];
      long count = a_channel.Read(bytes, sizeof bytes);
      if (count <= 0) return false;
      text.append(bytes, static_cast<size_t>(count));
      if (head != std::string::npos || (head = text.find("\r\n\r\n")) == std::string::npos) continue;
      // Keeps the line end of the last header, which ReadHead needs to find the end of its value.
      ReadHead(text.substr(0, head + 2), a_request);
      // The leading zero makes a missing header count as 0, where stoul would throw on an empty
      // text; "012" is still 12.
      length = std::stoul("0" + a_request.headers["content-length"]);
    }
    a_request.body = text.substr(head + 4);
    return true;
  }

  // For "GET /a?b HTTP/1.1" the first blank is at 3 and the second at 8, so the target is the 4
  // characters from 4 on.
  static void ReadHead(const std::string& a_head, Request& a_request) {
    size_t blank = a_head.find(' ');
    a_request.method = a_head.substr(0, blank);
    a_request.target = a_head.substr(blank + 1, a_head.find(' ', blank + 1) - blank - 1);
    for (size_t at = a_head.find("\r\n") + 2; at < a_head.size(); at = a_head.find("\r\n", at) + 2) {
      size_t colon = a_head.find(':', at);
      std::string name = a_head.substr(at, colon - at);
      for (char& c : name) c = static_cast<char>(::tolower(c));
      size_t value = a_head.find_first_not_of(' ', colon + 1);
      a_request.headers[name] = a_head.substr(value, a_head.find("\r\n", at) - value);
    }
  }

  Answer m_answer;
  Opener m_open;
  int m_socket;
  int m_port = 0;
  std::thread m_thread;
};

}  // namespace qorv
