#pragma once

// Where an account comes from. NATIVE is the device's games service, NONE a name and password.
enum class SocialPlatform { SELF, NATIVE, FACEBOOK, OCULUS, NONE };

enum class LoginResult { Success, Failed, Cancelled };
enum class LoginContext { UserInstantiated, AutomaticLogin };
