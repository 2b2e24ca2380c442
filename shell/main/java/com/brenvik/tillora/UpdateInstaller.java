package com.brenvik.tillora;

import android.app.Activity;
import android.content.Context;
import android.content.Intent;
import android.content.pm.PackageInfo;
import androidx.activity.result.ActivityResult;
import androidx.core.content.FileProvider;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.ActivityCallback;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;

/** A plugin that merely opens the file would install any app, and never learn of a refusal. */
@CapacitorPlugin(name = "UpdateInstaller")
public class UpdateInstaller extends Plugin {

    @PluginMethod
    @SuppressWarnings("deprecation")
    public void install(PluginCall call) {
        Context context = getContext();
        try {
            String fileName = new File(call.getString("fileName", "")).getName();
            File file = new File(context.getCacheDir(), "packages/" + fileName);

            // Android compares the certificates, but only of a package that replaces this app.
            PackageInfo offered = context.getPackageManager().getPackageArchiveInfo(file.getPath(), 0);
            if (offered == null || !context.getPackageName().equals(offered.packageName)) {
                call.reject("The file is no package of this app");
                return;
            }

            Intent intent = new Intent(Intent.ACTION_INSTALL_PACKAGE)
                .setData(FileProvider.getUriForFile(context, context.getPackageName() + ".fileprovider", file))
                .addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION)
                .putExtra(Intent.EXTRA_RETURN_RESULT, true);
            startActivityForResult(call, intent, "onInstallerClosed");
        } catch (RuntimeException error) {
            call.reject("The installer cannot be started", error);
        }
    }

    @ActivityCallback
    private void onInstallerClosed(PluginCall call, ActivityResult result) {
        if (call == null) return;
        if (result.getResultCode() == Activity.RESULT_OK) call.resolve();
        else call.reject("The package was not installed");
    }
}
