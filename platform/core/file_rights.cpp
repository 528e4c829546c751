#include "platform/core/file_rights.h"

#include <linux/limits.h>
#include <linux/posix_acl.h>
#include <linux/posix_acl_xattr.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <algorithm>
#include <string>

namespace {

constexpr char accessListName[] = "system.posix_acl_access", labelName[] = "security.selinux";

std::string attributeOf(const char* path, const char* name) {
    std::string value(XATTR_SIZE_MAX, 0);
    value.resize(size_t(std::max<ssize_t>(getxattr(path, name, value.data(), value.size()), 0)));
    return value;
}

bool setAttribute(int file, const char* name, const std::string& value) {
    return !value.empty() && fsetxattr(file, name, value.data(), value.size(), 0) == 0;
}

std::string withoutRightsOfGroup(std::string accessList) {
    posix_acl_xattr_entry entry;
    for (size_t at = sizeof(posix_acl_xattr_header); at + sizeof entry <= accessList.size(); at += sizeof entry) {
        accessList.copy(reinterpret_cast<char*>(&entry), sizeof entry, at);
        if (entry.e_tag == ACL_GROUP_OBJ) entry.e_perm = 0;
        accessList.replace(at, sizeof entry, reinterpret_cast<const char*>(&entry), sizeof entry);
    }
    return accessList;
}

}  // namespace

void copyOwnerAndRights(const char* path, const struct stat& status, int file) {
    // Without the old group, its rights must not pass to another one.
    const bool hasGroup =
        fchown(file, status.st_uid, status.st_gid) == 0 || fchown(file, uid_t(-1), status.st_gid) == 0;
    setAttribute(file, labelName, attributeOf(path, labelName));
    const std::string accessList = attributeOf(path, accessListName);
    if (setAttribute(file, accessListName, hasGroup ? accessList : withoutRightsOfGroup(accessList))) return;
    fremovexattr(file, accessListName);  // a new file may get one from its folder
    fchmod(file, status.st_mode & (hasGroup ? ACCESSPERMS : S_IRWXU | S_IRWXO));
}
