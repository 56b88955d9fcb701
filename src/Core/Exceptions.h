#pragma once

#include <exception>
#include <string>

// Descriptions of exceptions, including those that aren't a std::exception.
namespace Lark {

std::string MessageOf(std::exception_ptr const& exception);
std::string TypeNameOf(std::exception_ptr const& exception); // With its namespace.
std::string DescribeException(std::exception_ptr const& exception); // Both, for the log.

}
