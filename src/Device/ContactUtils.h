#pragma once

#include <string>

// Opens the device's own applications to contact a person. Does nothing for an empty string.
namespace Lark::Device::ContactUtils {

void Email(std::string const& address);
void Call(std::string const& phoneNumber);

}
