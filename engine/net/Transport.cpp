#include "engine/net/Transport.h"

struct Transport::Link {};

Transport::Transport() = default;
Transport::~Transport() = default;

Result<> Transport::Listen(int, int) { return Failure{"not yet"}; }
Result<> Transport::Connect(const std::string&, int, Bytes) { return Failure{"not yet"}; }
Result<> Transport::Send(std::uint64_t, MessageName, Bytes, NetDelivery) { return Failure{"not yet"}; }
Result<> Transport::SendToClients(MessageName, Bytes, NetDelivery) { return Failure{"not yet"}; }
void Transport::Disconnect(std::uint64_t, const std::string&) {}
void Transport::Close() {}
bool Transport::IsOpen() const { return false; }
bool Transport::IsClosing() const { return false; }
int Transport::Port() const { return 0; }
std::uint64_t Transport::LocalId() const { return 0; }
std::vector<std::uint64_t> Transport::Clients() const { return {}; }
int Transport::RoundTripTime(std::uint64_t) const { return 0; }
Transport::Traffic Transport::Counted() const { return {}; }
void Transport::Receive() {}
void Transport::Flush() {}
void Transport::ReceiveAll() {}
void Transport::FlushAll() {}
void Transport::Finish(float) {}
std::string Transport::LocalAddress(const std::string&) { return {}; }
