// Lets a Listener use TLS with a self-signed certificate.
#pragma once

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <signal.h>

#include <cstdio>
#include <memory>
#include <string>

#include "server/Listener.h"

namespace qorv {

// Creates a throwaway key and a certificate signed with it, and serves TLS connections with both.
// The constructor stores the pair in an SSL context and writes the certificate, without the key,
// to a file that a client can load as trusted. Open then wraps an accepted socket in a channel
// whose reads and writes pass through OpenSSL. The channels share the one context.
class TlsIdentity {
 public:
  // Writes the certificate to a_file, so that a test can trust it.
  explicit TlsIdentity(const std::string& a_file, const char* a_name = "IP:127.0.0.1")
      : m_context(SSL_CTX_new(TLS_server_method())) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    // The field counts from zero, so 2 means version 3, which extensions require.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate), "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
    X509_set_issuer_name(certificate, X509_get_subject_name(certificate));
    // Clients compare the host they asked for with this extension, so a different a_name yields a
    // certificate that does not fit 127.0.0.1.
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, a_name);
    X509_add_ext(certificate, names, -1);
    X509_EXTENSION_free(names);
    X509_set_pubkey(certificate, key);
    // The signature covers the fields set above, so it must come after them.
    X509_sign(certificate, key, EVP_sha256());
    SSL_CTX_use_certificate(m_context, certificate);
    SSL_CTX_use_PrivateKey(m_context, key);
    std::FILE* file = std::fopen(a_file.c_str(), "w");
    PEM_write_X509(file, certificate);
    std::fclose(file);
    // The context holds its own references to certificate and key.
    X509_free(certificate);
    EVP_PKEY_free(key);
  }
  ~TlsIdentity() { SSL_CTX_free(m_context); }
  TlsIdentity(const TlsIdentity&) = delete;
  TlsIdentity& operator=(const TlsIdentity&) = delete;

  std::unique_ptr<Listener::Channel> Open(int a_socket) const { return std::make_unique<Channel>(a_socket, m_context); }

 private:
  class Channel : public Listener::Channel {
   public:
    Channel(int a_socket, SSL_CTX* a_context) : Listener::Channel(a_socket), m_connection(SSL_new(a_context)) {
      // A client that closes the connection must not end the test.
      sigset_t signals;
      ::sigemptyset(&signals);
      ::sigaddset(&signals, SIGPIPE);
      ::pthread_sigmask(SIG_BLOCK, &signals, nullptr);
      SSL_set_fd(m_connection, a_socket);
      // The handshake runs here, so Read and Write deal in decrypted bytes.
      SSL_accept(m_connection);
    }
    ~Channel() override {
      // Tells the client that the data ends here, while the connection state still exists.
      SSL_shutdown(m_connection);
      SSL_free(m_connection);
    }
    long Read(char* a_bytes, size_t a_size) override {
      return SSL_read(m_connection, a_bytes, static_cast<int>(a_size));
    }
    long Write(const char* a_bytes, size_t a_size) override {
      return SSL_write(m_connection, a_bytes, static_cast<int>(a_size));
    }

   private:
    SSL* m_connection;
  };

  SSL_CTX* m_context;
};

}  // namespace qorv
