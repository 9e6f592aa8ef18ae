/*
 * Sets the attributes of an analytics event under fixed names, whatever their values. The
 * constructor has arguments for four texts; a caller with six builds the event first and then sets
 * the last two, as the device report does.
 */
#include "game/online/requests/log_requests.h"

Tideglass_Analytics_EventRequest::Tideglass_Analytics_EventRequest(
    const std::string& analyticsType, const std::string& stringArg1, const std::string& stringArg2,
    const std::string& stringArg3, const std::string& stringArg4, int numberArg1, int numberArg2)
    : BaseRequest("Tideglass_Analytics_Event") {
    SetEventAttribute("analyticsType", analyticsType);
    SetEventAttribute("stringArg1", stringArg1);
    SetEventAttribute("stringArg2", stringArg2);
    SetEventAttribute("stringArg3", stringArg3);
    SetEventAttribute("stringArg4", stringArg4);
    // Empty rather than left out, so that the event has the same attributes whoever builds it.
    SetEventAttribute("stringArg5", "");
    SetEventAttribute("stringArg6", "");
    SetEventAttribute("numberArg1", numberArg1);
    SetEventAttribute("numberArg2", numberArg2);
}

BaseRequest Tideglass_Analytics_EventRequest::CreateDeviceAndBuildInfo(
    const std::string& country, const std::string& backEndState, const std::string& releaseVersion,
    const std::string& deviceModel, const std::string& os, const std::string& deviceDetails) {
    Tideglass_Analytics_EventRequest request("DeviceAndBuildInfo", country, backEndState, releaseVersion, deviceModel,
                                             0, 0);
    request.SetEventAttribute("stringArg5", os);
    request.SetEventAttribute("stringArg6", deviceDetails);
    // Returned as a plain BaseRequest: the derived class has no fields, so the cut loses no
    // attribute.
    return request;
}
