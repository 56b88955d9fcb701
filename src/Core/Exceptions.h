#pragma once

#include <exception>
#include <string>

// What exceptions say, those that aren't a std::exception included.
namespace Lark {

std::string MessageOf(std::exception_ptr const& exception);
std::string TypeNameOf(std::exception_ptr const& exception); // With its namespace.
std::string DescribeException(std::exception_ptr const& exception); // Both, for the log.

}
