#pragma once

#include <string>

// Hand a person over to the device's own applications. Nothing happens for an empty text.
namespace Lark::Device::ContactUtils {

void Email(std::string const& address);
void Call(std::string const& phoneNumber);

}
