#include "engine/net/LinkSimulator.h"

struct LinkSimulator::Relay {};

LinkSimulator::LinkSimulator(const std::string&, int, const LinkQuality&, int) {}
LinkSimulator::~LinkSimulator() = default;
int LinkSimulator::Port() const { return 0; }
void LinkSimulator::Change(const LinkQuality&) {}
