#include "Device/ContactUtils.h"

#include "Core/QueryUtils.h"
#include "Device/Links.h"

namespace Lark::Device::ContactUtils {

// What stands in the address book must not add recipients, texts or codes of its own to the link.
void Email(std::string const& address)
{
    if (!address.empty())
        Links::Get().Open("mailto:" + QueryUtils::UrlEncode(address, "@"));
}

void Call(std::string const& phoneNumber)
{
    if (!phoneNumber.empty())
        Links::Get().Open("tel:/" + QueryUtils::UrlEncode(phoneNumber, "+"));
}

}
